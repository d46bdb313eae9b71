/*
 * Checks the text and state of a shop button for each situation of an item costing 125 coins,
 * including the balances 125 and 124 on both sides of the limit.
 */
import { expect, test } from 'vitest';
import { shopOffer } from './shopItem';

/**
 * shopOffer asks only whether there is a function and never calls it.
 */
const take = () => true;

test.each([
  ['worn', { isOwned: true, isWorn: true, take }, 0, 0, '已装备', false],
  ['owned', { isOwned: true, take }, 0, 0, '装备', true],
  ['unlocked', { isOwned: true, take: null }, 900, 0, '已解锁', false],
  ['affordable', { isOwned: false, take }, 125, 0, '125 金币', true],
  ['too dear', { isOwned: false, take }, 124, 0, '125 金币', false],
  ['paid by a ticket', { isOwned: false, take }, 0, 1, '125 金币', true],
])('the button of an item that is %s', (_, item, balance, tickets, text, enabled) => {
  expect(shopOffer({ cost: 125, ...item }, { balance, tickets })).toEqual({ text, enabled });
});
