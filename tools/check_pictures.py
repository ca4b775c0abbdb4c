#!/usr/bin/env python3
"""Draws all pictures beside the project, and lays out the figures' sheets: what comes out must be what is stored."""
import pathlib
import shutil
import subprocess
import sys
import tempfile

root = pathlib.Path(__file__).resolve().parent.parent
with tempfile.TemporaryDirectory() as folder:
    drawn = pathlib.Path(folder)
    for source in 'tools', 'content/figures':
        shutil.copytree(root / source, drawn / source)
    sheets = [file for file in drawn.glob('content/figures/**/*.svg') if '<g id=' in file.read_text(encoding='utf-8')]
    subprocess.run([sys.executable, drawn / 'tools/figures/pack.py', *sheets], check=True)
    subprocess.run([sys.executable, drawn / 'tools/pictures/draw.py'], check=True, stdout=subprocess.DEVNULL)
    wrong = []
    for file in sorted(drawn.glob('content/**/*.*')):
        stored = root / file.relative_to(drawn)
        if not stored.exists() or stored.read_bytes() != file.read_bytes():
            wrong.append(f'{file.relative_to(drawn)} is drawn otherwise than it is stored')
print('\n'.join(wrong) or 'All pictures are stored as they are drawn')
sys.exit(bool(wrong))
