import { expect, it } from 'vitest';
import { tidyName } from './tidy_name.ts';

it.each([
  ['Comedia SERIES ()', 'Comedia SERIES'],
  ['Dune ([ ]) Part Two', 'Dune Part Two'],
  ['Dune (Part [Two)', 'Dune Part Two'],
  ['(500) Days [of] Summer', '(500) Days [of] Summer'],
  ['| ★ ## Sport ## ★ -', 'Sport'],
  ['*Sport*', 'Sport'],
  ['===Sport===', 'Sport'],
  ['. Pilot.', 'Pilot'],
  ['...And Justice for All', '...And Justice for All'],
  ['Cat in the Bag...', 'Cat in the Bag...'],
  ['#Alive', '#Alive'],
  ['S.W.A.T.', 'S.W.A.T.'],
  ['Super Mario Bros.', 'Super Mario Bros.'],
  ['Y a-t-il un pilote ?', 'Y a-t-il un pilote ?'],
  ['MBC DRAMA +', 'MBC DRAMA +'],
  ['❖كامل العدد', 'كامل العدد'],
  ['[]', null],
  [' - ★ (!)', null],
  ['', null],
])('tidies "%s"', (text, name) => expect(tidyName(text)).toBe(name));
