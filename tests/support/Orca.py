"""Runs Orca, the desktop's screen reader, without a voice: each thing that it says becomes a line of the file
given as the argument."""

import runpy
import sys

import orca.speech

said = open(sys.argv.pop(), "w", buffering=1)
orca.speech._speak = lambda text, *_: print(text, file=said)
sys.argv += ["--replace"]
runpy.run_path("/usr/bin/orca", run_name="__main__")
