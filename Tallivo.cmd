@echo off
node "%~dp0tools\run.mjs" node tools/start.ts %*
if %errorlevel%==0 exit /b
if %errorlevel%==9009 echo Please install Node from https://nodejs.org first, and then start Tallivo again.
pause
