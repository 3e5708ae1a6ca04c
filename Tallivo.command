#!/bin/sh
cd "$(dirname "$0")" || exit
if ! command -v node > /dev/null; then
  echo "Please install Node from https://nodejs.org first, and then start Tallivo again."
  exit 1
fi
exec node tools/run.mjs node tools/start.ts "$@"
