#!/bin/sh
cd "$(dirname "$0")" && exec node tools/run.mjs node tools/start.ts "$@"
