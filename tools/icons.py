#!/usr/bin/env python3
"""icons.py ICONS.JSON FOLDER: writes each icon of the package as an SVG of its own, white, to be tinted."""
import json
import pathlib
import sys

icons = json.loads(pathlib.Path(sys.argv[1]).read_text())
folder = pathlib.Path(sys.argv[2])
folder.mkdir(parents=True, exist_ok=True)
for name, icon in icons["icons"].items():
    width, height = (icon.get(side, icons.get(side, 512)) for side in ("width", "height"))
    drawing = icon["body"].replace("currentColor", "#FFFFFF")
    text = f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 {width} {height}">{drawing}</svg>\n'
    file = folder / f"{name}.svg"
    if not file.exists() or file.read_text() != text:
        file.write_text(text)
(folder / ".made").touch()
