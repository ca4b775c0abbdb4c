"""Ends the game, or its server, at random moments of real play (`do autoplay`), again and again on the same player. After each the
next start must succeed, and the player's books must balance: what came was paid for, and what was paid for came, also with real money. Several
runs go side by side, each on a player of its own. Build first: tools/build play

    python3 tools/content/kill.py game 1000 DIR      the game; DIR holds a player from month.py, who should have all menus open
    python3 tools/content/kill.py server 1000 DIR    its server
"""
import argparse
import json
import random
import shutil
import sqlite3
import subprocess
import sys
import tempfile
import threading
import time
from collections import Counter
from pathlib import Path

from month import BUILD, WAY_IN

HABITS = 'Summons Letters Artifacts'                                # each thing is spent by one alone, and letters alone bring it
EQUIPMENT = 'weapon armor ring wallet bell sword'.split()
TACTICS = {0: ('SkillInfo', 'activeSkill'), 1: ('PassiveSkillInfo', 'passiveSkill'), 2: ('PetInfo', 'companion'), 4: ('SteleInfo', 'stele')}
SENT = {f'item_ticket_{kind}': 100 for kind in EQUIPMENT + [ticket for _, ticket in TACTICS.values()] + ['artifact']}
MADE = BUILD.parent / 'made' / 'tables'

def table(name):
    return json.loads((MADE / f'{name}.json').read_text())

JADE = {row['productKey']: int(row['itemCounts'].split(',')[0]) for row in table('ShopProductInfo') if row['priceType'] == 'CASH' and row['itemIds'].startswith('item_cash')}
ITEMS = {row['id']: row['dataId'] for row in table('ItemInfo')}
GIFTS = {(row['equip_type'], row['level']): row['levelRewardItemAmount'] for row in table('SummonEquipmentInfo') if 'levelRewardItemAmount' in row}

class Books:
    """What the server keeps of the player, as sums that only change together."""
    def __init__(self, folder):
        with tempfile.TemporaryDirectory() as copies:                        # the server keeps its own to itself
            for file in Path(folder, 'server').glob('game.db*'):
                shutil.copy(file, copies)
            self.read(sqlite3.connect(Path(copies, 'game.db')), folder)

    def read(self, database, folder):
        player, = database.execute('SELECT MAX(id) FROM accounts WHERE user_id IS NOT NULL').fetchone()
        def rows(name):
            return [json.loads(data) for data, in database.execute('SELECT data FROM player_rows WHERE player = ? AND name = ?', (player, 'User_' + name))]
        letters, sent = {}, 0                                       # the second: jade for money
        for number, title, items, amounts in database.execute("SELECT id, title, items, amounts FROM mail WHERE player = ? AND items <> ''", (player,)):
            letters[number] = dict(zip(items.split(','), map(float, amounts.split(','))))
            sent += letters[number].get('item_cash', 0) if title == 'mail_purchase_title' else 0
        taken = Counter()
        for row in rows('PostPrivateInfo'):
            taken.update(letters.get(row['receiveMailId'], {}))
        held = {ITEMS[row['itemId']]: row['itemAmount'] for row in rows('ItemInfo')}
        # What he has spent of a ticket since the beginning, but for a constant.
        def spent(ticket):
            return taken['item_ticket_' + ticket] - held.get('item_ticket_' + ticket, 0)
        self.sums = {}
        for row in rows('SummonEquipmentInfo'):
            kind = row['equip_type']
            gifts = sum(GIFTS.get((kind, level), 0) for level in range(1, row['receive_count'] + 1))
            pieces = sum(piece['amount'] + 1 for piece in rows('EquipmentItemInfo') if piece['equipType'] == kind)
            self.sums[EQUIPMENT[kind]] = (row['summon_exp'], spent(EQUIPMENT[kind]) + gifts, pieces)
        for kind, (name, ticket) in TACTICS.items():                    # with the summons for an event's piece
            summoned = sum(row['summon_exp'] for row in rows('SummonTacticsInfo') if row['tactics_type'] == kind)
            self.sums[ticket] = (summoned, spent(ticket) + spent(ticket + 'PickUp'), sum(piece['amount'] + 1 for piece in rows(name)))
        made = sum(row['makeLevelExp'] for row in rows('ArtifactLevelInfo'))
        self.sums['artifact'] = (made, spent('artifact'), made)
        self.bought = Counter({row['productId']: row['buyCount'] for row in rows('ProductKeyInfo') if row['productId'] in JADE})
        jade = sum(JADE[product] * count for product, count in self.bought.items())
        self.sums['jade sold'] = (jade, sent, jade)
        self.sums['jade in letters'] = (taken['item_cash'], held.get('item_cash', 0), taken['item_cash'])  # he spends none
        self.paid = self.bought.copy()                              # with what the device knows to be paid, while the server hasn't heard of it
        payments = Path(folder, 'payments', f'{player}.json')
        for payment in json.loads(payments.read_text()) if payments.exists() else []:
            self.paid[payment['product']] = max(self.paid[payment['product']], payment['count'])

    def faults(self, before):
        """The sums of one kind must have grown by the same amount. The field yields a piece now and then."""
        for kind, sums in self.sums.items():
            made, spent, pieces = [now - then for now, then in zip(sums, before.sums.get(kind, sums))]
            if made != spent or not made <= pieces <= made + 20:
                yield f'{kind}: {made} summoned, made or sold for {spent}, {pieces} pieces'
        for product, count in before.paid.items():
            if self.paid[product] < count:
                yield f'{product}: {count - self.paid[product]} payments are lost'

class Run:
    def __init__(self, folder):
        self.folder, self.port, self.faults = folder, 0, Counter()
        self.up = threading.Event()
        self.start_server()

    def start_server(self):
        self.server = subprocess.Popen([BUILD / 'quorvane_server', '--port', str(self.port), '--data', self.folder], stdout=subprocess.PIPE, text=True)
        self.url = self.server.stdout.readline().strip()
        if not self.url:
            raise SystemExit('The server does not start')
        self.port = int(self.url.split(':')[2].split('/')[0])
        self.up.set()

    def operate(self, *command):
        subprocess.run([BUILD / 'quorvane_server', '--port', str(self.port), *command], check=True, stdout=subprocess.DEVNULL)

    def start_game(self):
        self.game = subprocess.Popen([BUILD / 'quorvane', '--drive', '--server', self.url, '--data', self.folder], stdin=subprocess.PIPE, stdout=subprocess.PIPE, text=True)

    def ask(self, line):
        try:
            self.game.stdin.write(line + '\n')
            self.game.stdin.flush()
            return json.loads(self.game.stdout.readline())
        except (OSError, ValueError):
            return None                                             # it was killed, or has ended itself

    def texts(self):
        return [widget['text'] for widget in (self.ask('list') or {}).get('widgets', []) if widget['text']]

    def enter(self):
        """Nothing when he stands in the stage, else what keeps him out: the last texts that he saw."""
        told = []
        for step in range(200):
            answer = self.ask('popups')
            if not answer:
                return [f'ended with {self.game.wait()} after', *told]
            shown = {popup['class'] for popup in answer['popups']}
            if 'MainUIPopup' in shown:
                return []
            if 'ConfirmPopup' in shown:
                told = self.texts()
            for name in ['backgroundButton', 'ConfirmPopup/Button', *WAY_IN]: # a busy machine may be too late for the sign-in
                self.ask('tap ' + name)
            self.ask('advance 0.5')
            if step > 10:
                self.ask('key back')                                # an offer lies over the game
        return ['shows', *self.texts()]

    def start_playing(self, moment):
        self.start_game()
        if hindrance := self.enter():
            self.faults['no way into the game'] += 1
            print(f'{moment}: no way into the game, which', *hindrance, flush=True)

    def buy(self):
        self.ask('do purchase ' + random.choice(['success', 'success', 'late']))
        if not (self.ask('tap purchaseBtn') or {}).get('ok'):
            self.ask('key back')                                    # another window lies over it
            self.ask('do open ShopPopup Asset Cash')

    def play(self, seconds):
        self.ask(f'do give item_dia -1e300')                        # he pays with tickets alone
        self.ask(f'do autoplay {seconds / 60} {HABITS}')
        for step in range(seconds * 20):
            self.up.wait()                                          # his time is quicker than ours: he would give up before a server is back
            if step % 10 == 0:
                self.buy()
            if not self.ask('advance 0.05'):
                return

    def check(self, before, moment):
        books = Books(self.folder)
        for fault in books.faults(before):
            self.faults[fault] += 1
            print(f'{moment}: {fault}', flush=True)
        return books

    def wait_for_deed(self):
        """A summon or a purchase. The game goes on with them, if its tickets last."""
        deed = random.choice(['Server/Summon', 'Server/Summon', 'Shop Asset_Cash'])
        with open(Path(self.folder, 'server', 'log.txt')) as log:
            log.seek(0, 2)
            for _ in range(500):
                if deed in log.read():
                    return
                time.sleep(0.01)

    def kill_games(self, count):
        books = Books(self.folder)
        for number in range(count):
            if number % 5 == 0:
                self.operate('mail', 'last', 'mail_gift', ','.join(f'{item} {amount}' for item, amount in SENT.items()))
            if number % 8 == 0:                                     # on the way into the game
                self.start_game()
                killer = threading.Timer(random.uniform(0, 3), self.game.kill)
                killer.start()
                self.enter()
            else:
                self.start_playing(number)
                killer = threading.Timer(random.uniform(0, 1), self.game.kill)
                killer.start()
                self.play(600)
            killer.join()
            self.game.wait()
            time.sleep(0.05)                                        # the server ends what it was asked for
            books = self.check(books, number)
            if number % 50 == 49:
                print(number + 1, 'games killed', flush=True)

    def kill_servers(self, count):
        books, number = Books(self.folder), 0
        while number < count:
            self.operate('mail', 'last', 'mail_gift', ','.join(f'{item} {amount}' for item, amount in SENT.items()))
            self.start_playing(number)
            playing = threading.Thread(target=self.play, args=(600,))
            playing.start()
            for _ in range(10):
                self.wait_for_deed()
                time.sleep(random.uniform(0, 0.1))
                self.server.kill()
                self.up.clear()
                self.server.wait()
                self.start_server()
                number += 1
            time.sleep(0.5)
            self.game.stdin.close()                                 # he leaves, and the last save goes out
            playing.join()
            self.game.wait()
            books = self.check(books, number)
            if number % 50 == 0:
                print(number, 'servers killed', flush=True)

    def settle(self, first):
        """Left in peace, he gets what he has paid for. Prints all that balanced."""
        self.start_playing('at the end')
        self.ask(f'do autoplay 1 {HABITS}')
        self.ask('advance 60')
        self.game.stdin.close()
        self.game.wait()
        last = self.check(first, 'at the end')
        if last.paid != last.bought:
            self.faults['goods never came'] += 1
            print(f'paid {last.paid}, but sold {last.bought}')
        print(', '.join(f'{kind} {now[0] - first.sums.get(kind, now)[0]:g}' for kind, now in last.sums.items()), f'; {(last.bought - first.bought).total()} purchases')

def main(what, count, folder):
    began = time.monotonic()
    first, run = Books(folder), Run(folder)
    try:
        run.kill_games(count) if what == 'game' else run.kill_servers(count)
        run.settle(first)
    finally:
        run.server.kill()
    print(f'{count} times, {(time.monotonic() - began) / 60:.1f} minutes, {sum(run.faults.values())} faults')
    return not run.faults

if __name__ == '__main__':
    options = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    options.add_argument('what', choices=['game', 'server'])
    options.add_argument('count', type=int)
    options.add_argument('folder')
    chosen = options.parse_args()
    sys.exit(not main(chosen.what, chosen.count, chosen.folder))
