"""Turns content/tables and content/texts into the game's JSON tables, FOLDER/<Table>.json. Writes only those that changed."""
import argparse
import csv
import json
import re
from pathlib import Path

from tablefile import read_folder

CONTENT = Path(__file__).resolve().parents[2] / 'content'
LANGUAGES = ['en', 'ko', 'ja', 'zhs', 'zht', 'th', 'vi', 'id']
NAMED = re.compile(r'\{([^\W\d][\w.]*)\}')  # {dungeon_1_name} in a text: that thing's name, in the same language


def spell_out(texts, key, language, asked=()):
    def name(found):
        if found[1] not in texts or found[1] in asked + (key,):
            raise SystemExit(f'content/texts: {key} names {found[0]}, which ' + ('names it' if found[1] in texts else "doesn't exist"))
        return spell_out(texts, found[1], language, asked + (key,))
    return NAMED.sub(name, texts[key][language])


def read_texts():
    """As they were written: a text may name others."""
    texts = {}
    for path in sorted((CONTENT / 'texts').glob('*.tsv')):
        with open(path, encoding='utf-8', newline='') as lines:
            for row in csv.DictReader(lines, delimiter='\t', quoting=csv.QUOTE_NONE):
                key = row['localId']
                empty = [language for language in LANGUAGES if not row.get(language)]
                if key in texts or empty:
                    raise SystemExit(f'{path}: {key}: ' + (f'nothing in {empty}' if empty else 'stands there twice'))
                texts[key] = {'localId': key} | {language: row[language] for language in LANGUAGES}
    return texts


def load_texts():
    texts = read_texts()
    return {key: {'localId': key} | {language: spell_out(texts, key, language) for language in LANGUAGES} for key in texts}


def write(folder, tables):
    folder.mkdir(parents=True, exist_ok=True)
    for name, rows in tables.items():
        rows = [{column: value for column, value in row.items() if column[0] != '('} for row in rows]
        text = '[\n' + ',\n'.join(json.dumps(row, ensure_ascii=False, separators=(',', ':')) for row in rows) + '\n]\n'
        path = folder / f'{name}.json'
        if not path.exists() or path.read_text(encoding='utf-8') != text:
            path.write_text(text, encoding='utf-8')
    for path in folder.glob('*.json'):
        if path.stem not in tables:
            path.unlink()


if __name__ == '__main__':
    options = argparse.ArgumentParser(description=__doc__)
    options.add_argument('folder', type=Path)
    write(options.parse_args().folder, read_folder(CONTENT / 'tables') | {'LocalizingInfo': list(load_texts().values())})
