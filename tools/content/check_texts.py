"""Finds texts that call a thing otherwise than its label does, by content/texts/words.txt: python3 tools/content/check_texts.py"""
import re
import sys

from build_tables import CONTENT, LANGUAGES, NAMED, load_texts, read_texts


def read_words(texts):
    """The labels with their other forms, and the stray words with the labels to take instead."""
    labels, strays = {}, {}
    for line in (CONTENT / 'texts/words.txt').read_text(encoding='utf-8').splitlines():
        label, *forms = line.split('#')[0].split() or ['']
        if label == 'not':
            strays[forms[0].replace('_', ' ')] = forms[1]
        elif label:
            labels[label] = [form.replace('_', ' ').lower() for form in forms]
    unknown = {*labels, *strays.values()} - texts.keys()
    if unknown:
        raise SystemExit(f'words.txt: there is no {", ".join(unknown)}')
    return labels, strays


def says(text, word):
    return re.search(rf'\b{re.escape(word.removesuffix("s"))}(s|es|ing)?\b', text.replace('\\n', ' '), re.IGNORECASE)


PARTICLES = [('을', '를'), ('이', '가'), ('은', '는'), ('과', '와'), ('으로', '로')]  # Korean: behind a consonant, behind a vowel


def fitting(name, particle):
    final = (ord(name[-1]) - ord('가')) % 28  # 0: a vowel, 8: ㄹ
    closed, opened = next(pair for pair in PARTICLES if particle in pair)
    return opened if final == 0 or (final == 8 and opened == '로') else closed


def find_mistakes():
    written, texts = read_texts(), load_texts()
    labels, strays = read_words(texts)
    for key, text in texts.items():
        for label, forms in labels.items():
            if says(text['en'], texts[label]['en']):
                for language in LANGUAGES[1:]:
                    if not any(form in text[language].lower() for form in [texts[label][language].lower(), *forms]):
                        yield f'{key}: "{text["en"]}" is "{text[language]}" in {language}, without {texts[label][language]} ({label})'
        for stray, label in strays.items():
            if says(text['en'], stray):
                yield f'{key}: "{text["en"]}" says {stray}; the word is {texts[label]["en"]} ({label})'

    for key, text in written.items():
        for name, particle in re.findall(NAMED.pattern + r'(을|를|이|가|은|는|과|와|으로|로)(?!\w)', text['ko']):
            if particle != fitting(texts[name]['ko'], particle):
                yield f'{key}: {texts[name]["ko"]}{particle} should end in {fitting(texts[name]["ko"], particle)}'

    # A proper name that others take from its row is never written out.
    names = {name for text in written.values() for name in NAMED.findall(text['en']) if re.fullmatch(r'.+ [A-Z]\w+', texts[name]['en'])}
    for key, text in written.items():
        for name in names - {key}:
            if says(NAMED.sub('|', text['en']), texts[name]['en']):
                yield f'{key}: "{text["en"]}" writes out the name {{{name}}}'


if __name__ == '__main__':
    mistakes = list(find_mistakes())
    print(*mistakes, f'{len(mistakes)} stray names in the texts', sep='\n')
    sys.exit(bool(mistakes))
