#!/usr/bin/env python3
"""Draws the pictures that are made of repeating shapes: the maps' layers with their map.json, and the large scenes.

    draw.py               everything
    draw.py swamp road    only these

Each scene is a module with a function draw(). A drawing looks the same each time, so a change shows as a small diff.
"""
import importlib, os, sys
import banner

here = os.path.dirname(os.path.abspath(__file__))
# Backwards, since the abyss takes its light from the tower's halls.
scenes = {file[:-3]: f'{folder}.{file[:-3]}' for folder in ('maps', 'scenes') for file in sorted(os.listdir(f'{here}/{folder}'), reverse=True) if file.endswith('.py')}

for name in sys.argv[1:] or scenes:
    importlib.import_module(scenes[name]).draw()
    if scenes[name].startswith('maps.'): banner.draw(name)
    print(name)
