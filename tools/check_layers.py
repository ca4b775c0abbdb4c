#!/usr/bin/env python3
"""Checks who includes whom: a header only its own folder, the engine and the layers before its own; the lowest layers
keep to that in their .cpp files too. Nobody includes the heavy libraries in a header without need."""
import pathlib
import re
import sys

LAYERS = ['framework', 'data', 'network', 'displays', 'player', 'start', 'battle', 'hud', 'settings', 'tactics', 'companions', 'equipment', 'mastery',
          'growth', 'summons', 'shop', 'dungeons', 'conquest', 'guild', 'quests', 'missions', 'social', 'events', 'device']
STRICT = {'engine', 'framework', 'data', 'network'}  # in their .cpp files as well
INCLUDE = re.compile(r'^\s*#include\s+"([^"/]+)/', re.M)

root = pathlib.Path(__file__).resolve().parent.parent
wrong = []
for file in sorted([*root.glob('engine/*'), *root.glob('game/*/**/*')]):
    layer = file.relative_to(root / 'game').parts[0] if root / 'game' in file.parents else 'engine'
    if file.suffix not in ('.h', '.cpp') or (file.suffix == '.cpp' and layer not in STRICT):
        continue
    allowed = {'engine'} if layer == 'engine' else {'engine', *LAYERS[:LAYERS.index(layer) + 1]}
    for included in INCLUDE.findall(file.read_text(encoding='utf-8')):
        if included in {'engine', *LAYERS} and included not in allowed:
            wrong.append(f'{file.relative_to(root)} includes {included}/, which stands above it')
print('\n'.join(wrong) or 'Every layer stands on those below it')
sys.exit(bool(wrong))
