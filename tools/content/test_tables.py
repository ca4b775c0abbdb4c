"""What the table files promise to those who write them: python3 tools/content/test_tables.py"""
import tempfile
import unittest
from pathlib import Path

import build_tables
import tablefile


class Tables(unittest.TestCase):
    def setUp(self):
        self.folder = Path(tempfile.mkdtemp())

    def read(self, *lines):
        (self.folder / 'some.tsv').write_text('\n'.join(lines).replace(' | ', '\t'), encoding='utf-8')
        return tablefile.read_folder(self.folder)

    def test_rows(self):
        for text, rows in [
            (['[T]', 'kind = a', 'id | kind', '1 | ', '2 | b', '', 'kind =', 'id', '3'],
             [{'id': 1, 'kind': 'a'}, {'id': 2, 'kind': 'b'}, {'id': 3}]),                    # common values, until dropped
            (['[T]', 'id = {10 * stage + place}', 'stage | place', '1..2 | 1|2'],
             [{'stage': s, 'place': p, 'id': 10 * s + p} for s in (1, 2) for p in (1, 2)]),    # one line, many rows
            (['[T]', 'path = x/{name}_{n:02}', 'name | (n)', 'a | 7'],
             [{'name': 'a', 'path': 'x/a_07', '(n)': 7}]),                                     # helpers
            (['[T]', 'v{t=0..2} = {2 ** t}', 'id', '1'], [{'id': 1, 'v0': 1, 'v1': 2, 'v2': 4}]),
            (['[T]', 'a = 1', 'b = x'], [{'a': 1, 'b': 'x'}]),                                 # a table of single values
            (['[T]', 'id | a | b', '1 | {[1, 2.5]} | -'], [{'id': 1, 'a': '1,2.5'}]),          # lists; nothing at all
            (['[T]', 'id | a | b', '1 | {1e9 * 1.23456} | {1e-5}'], [{'id': 1, 'a': 1235000000, 'b': 0.00001}]),
        ]:
            with self.subTest(text):
                self.assertEqual(self.read(*text)['T'], rows)

    def test_tables_see_each_other(self):
        self.assertEqual(self.read("[A]", "b = {find('B', 2)['name']}", 'id', '1', '', '[B]', 'id | name', '2 | two')['A'],
                         [{'id': 1, 'b': 'two'}])

    def test_mistakes_are_found_at_their_line(self):
        for lines, place, what in [
            (['[T]', 'id | a', '1 | {nothing}'], 3, 'nothing'),
            (['[T]', 'id', '1 | 2'], 3, '2 cells for 1'),
            (['[T]', 'id', '1', 'id | a'], 4, 'an empty line is missing'),
            (['[T]', 'id', '1', '', '[T]'], 5, 'two places'),
            (['[A]', "id | (b)", "1 | {rows('B')}", '[B]', "id", "{rows('A')}"], 6, 'needed to work out A'),
        ]:
            with self.subTest(lines), self.assertRaisesRegex(SystemExit, f'some.tsv:{place}: .*{what}'):
                self.read(*lines)

    def test_texts_name_things_by_their_id(self):
        def texts(**written):
            return {key: dict.fromkeys(build_tables.LANGUAGES, text) for key, text in written.items()}
        told = texts(vault='Gold Vault', key='{vault} Key', quest='Find the {key} ({1}/{0:00})')
        self.assertEqual(build_tables.spell_out(told, 'quest', 'ko'), 'Find the Gold Vault Key ({1}/{0:00})')
        for wrong, what in (texts(a='{vualt}'), "doesn't exist"), (texts(a='{b}', b='{a}'), 'names it'):
            with self.subTest(wrong), self.assertRaisesRegex(SystemExit, f'names .*{what}'):
                build_tables.spell_out(wrong, 'a', 'en')

    def test_files_change_only_with_their_table(self):
        for rows in [{'id': 1}], [{'id': 1}], [{'id': 2}]:
            build_tables.write(self.folder, {'T': rows, 'Same': []})
            (self.folder / 'T.json').touch()
        before = (self.folder / 'Same.json').stat().st_mtime_ns
        build_tables.write(self.folder, {'Same': []})
        self.assertEqual([(file.name, file.stat().st_mtime_ns) for file in self.folder.iterdir()], [('Same.json', before)])


if __name__ == '__main__':
    unittest.main()
