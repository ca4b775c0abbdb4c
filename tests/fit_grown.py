"""fit_grown.py: every popup with all its tabs in every language, for a player to whom everything is open. He has signed in, so that events, offers and
all else that a server brings are there, too."""
import sys
import tempfile
from pathlib import Path

sys.path.insert(0, str(Path(__file__).parents[1] / 'tools/content'))
from month import Game

with tempfile.TemporaryDirectory() as folder:
    game = Game(folder, seed=1)
    game.enter()
    for line in [
        'do quest 300', 'do give item_gold 1e20', 'do stage 500',
        'do give activeSkill_2 1', 'do give passiveSkill_1 1',             # the longest rows of a build end with a piece that he owns
        'advance 2', 'do autoplay 1 Windows', 'advance 15',                # he reads what greets him
        'do give activeSkill_1 200', 'do give item_skillPage 1e6',         # one piece is raised as far as it goes
        'do autoplay 1 Tactics', 'advance 1', 'do open TacticsInfoPopup', 'advance 1', 'hold levelUpButton 5', 'key back', 'advance 2',
        'do fit',
    ]:
        answer = game.ask(line)
        if not answer['ok']:
            sys.exit(f"{line}: {answer['error']}")
    print(answer['answer'])
    game.leave()
