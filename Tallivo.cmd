@cd /d "%~dp0" & node tools\run.mjs node tools/start.ts %* || pause
