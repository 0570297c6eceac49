"""Runs Orca, the desktop's screen reader, without a voice: each thing that it says becomes a line of the file
given as the argument."""

import runpy
import sys

# Its modules need each other, and only the program itself knows with which to begin.
main = runpy.run_path("/usr/bin/orca", run_name="program")["main"]
import orca.speech

said = open(sys.argv.pop(), "w", buffering=1)
orca.speech._speak = lambda text, *_: print(text, file=said)

# Whoever runs the tests may be using Orca, too. That one goes on, and neither takes the other for itself.
main.__globals__.update(otherOrcas=lambda: [], setProcessName=lambda name: None)
sys.exit(main())
