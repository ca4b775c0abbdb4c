#!/usr/bin/env python3
"""icons.py ICONS.JSON FOLDER USERS...: writes each icon of the package that a file in these folders names ("icon/fire") as an SVG of its own,
white, to be tinted. Players download all of FOLDER, and the package has thousands more."""
import json
import pathlib
import re
import sys

icons = json.loads(pathlib.Path(sys.argv[1]).read_text())
folder = pathlib.Path(sys.argv[2])
folder.mkdir(parents=True, exist_ok=True)
users = (file for users in sys.argv[3:] for file in pathlib.Path(users).rglob("*.*"))
named = {name for file in users for name in re.findall(r"\bicon/([a-z0-9-]+)", file.read_text())}
for file in folder.glob("*.svg"):
    if file.stem not in named:
        file.unlink()
for name in named & icons["icons"].keys():
    icon = icons["icons"][name]
    width, height = (icon.get(side, icons.get(side, 512)) for side in ("width", "height"))
    drawing = icon["body"].replace("currentColor", "#FFFFFF")
    text = f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 {width} {height}">{drawing}</svg>\n'
    file = folder / f"{name}.svg"
    if not file.exists() or file.read_text() != text:
        file.write_text(text)
(folder / ".made").touch()
