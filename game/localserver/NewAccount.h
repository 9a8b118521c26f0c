/// What a new offline account begins with.
#pragma once

class GameInfo;
class Ledger;

/// Builds it in the records of GameInfo, in place of whatever they held. With GameConfig::TestMode it is fully stocked.
void Regist(GameInfo& info, Ledger& ledger);

/// Once the first summon has brought pupils: letters that announce one of them now announce somebody whom the player lacks.
void LetOthersWrite(GameInfo& info);
