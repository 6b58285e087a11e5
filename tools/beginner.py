"""Somebody who has never flown plays the real game, without pictures. Used by tools/fly-everywhere."""
import json, os, random, re, subprocess, sys, tempfile
from concurrent.futures import ThreadPoolExecutor, as_completed

GAME, DIARIES = os.environ.get('GAME', 'build/dev/flight'), 'build/beginner'
LONGEST = 2400                                         # seconds of a flight, from one gate to the other

def lessons():
    """The missions, each with an airplane that it is an exam for."""
    skills = {m[1]: int(m[2]) for line in open('content/backend/title/Skills.json')
              if (m := re.search(r'"SkillID": "(\w+)".*"TutorialID": (\d+)', line))}
    exams = [row for row in json.load(open('build/dev/content/backend/title/Licenze.json')) if row.get('Required')]
    return sorted({f'M{row.get("TutorialID", skills.get(row["SkillID"], 0)):03} {row["AirplaneID"]}' for row in exams})

def flights(first, some, words):
    """So many by lot: the same first number brings the same ones. What the words leave open is drawn, also what happens on the way."""
    missions = lessons()
    for lot in range(first, first + some):
        chance, rest = random.Random(lot), [word for word in words if word not in ('ordinary', 'mission')]
        manner = next((word for word in ('ordinary', 'mission', 'emergency') if word in words), None) or \
            ('ordinary' if rest else chance.choice(['ordinary', 'ordinary', 'emergency', 'emergency', 'mission']))
        if manner == 'emergency' and 'emergency' not in rest: rest.append('emergency')
        yield lot, chance.choice(missions) if manner == 'mission' else ' '.join(['any', str(lot), *rest])

def play(lot, words, manner=''):
    """One flight: whether he won, in a line, and his diary. "1 steers" is somebody who does nothing else,
       "1 holds" one who holds what he is told to, and "1 alone" one without the co-pilot's help."""
    with tempfile.TemporaryDirectory() as home:
        try:
            run = subprocess.run([GAME, '--home', home, '--by-hand', '--size', '1280x720', '--fly', words], input=f'beginner {LONGEST} {lot} {manner}\n',
                                 stdout=subprocess.PIPE, stderr=subprocess.STDOUT, text=True, timeout=1800)
            diary, code = run.stdout, run.returncode
        except subprocess.TimeoutExpired as late:
            diary, code = (late.stdout or b'').decode(), 'it took too long'
    drawn = diary.splitlines()[0] if words.startswith('any') and diary else words
    end = re.search(r'^RESULT (\w+) \| (.*)$', diary, re.M)
    result = (end[1], end[2]) if end else ('crashed', str(code))
    if code: result = ('crashed', f'{code} | {result[1]}')
    os.makedirs(DIARIES, exist_ok=True)
    with open(f'{DIARIES}/{lot}-{re.sub("[: ]", "-", drawn)}.txt', 'w') as file: file.write(diary)
    return drawn, result, diary

def send(arguments):
    """[--some 100] [--lot 1] WORD ..., or one flight to watch: LOT "WORDS"."""
    if arguments and arguments[0].isdigit(): return print(play(int(arguments[0]), arguments[1], ' '.join(['1', *arguments[2:]]))[2])
    options = {'--some': 100, '--lot': random.randrange(1, 1_000_000)}
    while arguments and arguments[0] in options: options[arguments[0]], arguments = int(arguments[1]), arguments[2:]

    manners = [word for word in arguments if word in ('steers', 'holds', 'alone')]
    manner = ' '.join(['1', *manners]) if manners else ''
    words = [word for word in arguments if word not in manners]
    todo, won = list(flights(options['--lot'], options['--some'], words)), 0
    with ThreadPoolExecutor(max(1, len(os.sched_getaffinity(0)) // 2)) as pool:
        flown = {pool.submit(play, *flight, manner): flight[0] for flight in todo}
        for done in as_completed(flown):
            lot, (drawn, (end, why), _) = flown[done], done.result()
            won += end == 'won'
            if end != 'won': print(f'{end}: {lot} "{drawn}" | {why}', flush=True)
    print(f'he won {won} of {len(todo)} flights, drawn from {options["--lot"]}')
    return won < 0.98 * len(todo)
