/*
 * Carries a battle forward one step at a time. A step gets an answer from the engine or, in a
 * replay, from the stored list, lets the record player apply it to the fighters, and returns what
 * happened. Battle start, round start and turn each use one stored answer, and a turn that opens
 * with triggered skills uses two; recording and replaying must keep to the same count or they
 * drift apart. TurnStart sets the current unit, UnitActionBefore commits its action, and the later
 * steps of the turn rely on both.
 */
#include "game/battle/model/BattleModel.h"

#include "engine/core/Log.h"
#include "game/battle/model/StageMissions.h"
#include "game/battle/model/engine/BOExecuteManager.h"
#include "game/battle/model/engine/Targets.h"
#include "game/rules/BattleRules.h"
#include "game/state/GameInfo.h"

using enum eBOCheckTimingType;

// Stands for a missing answer. TurnStart compares its address to tell a replay that has run out
// from a stored answer that is merely empty.
static const BattleActionData kNoAnswer;
constexpr float kDeadGauge = -100;

/// The last one counts: the tower's turn limit overrules the flags of the round's recovery records.
static eBattleEndFlag FindEndFlag(const BattleActionData& answer, eBOCheckTimingType timing)
{
	// Searches just the first group, and there just the records of this timing. NextRound followed
	// by BattleLose gives BattleLose.
	eBattleEndFlag flag = eBattleEndFlag::NONE;
	if (!answer.ActionList.empty())
		for (const QuestUnitActionData& record : answer.ActionList.front().QuestUnitActionList)
			if (record.CheckTimingType == timing && record.BattleEndFlag != eBattleEndFlag::NONE)
				flag = record.BattleEndFlag;
	return flag;
}

// Members are initialised in the order of their declaration: the setup and the generator must
// exist before the field, which refers to both, and the field before the player.
BattleModel::BattleModel(BattleSetup setup, uint64_t seed)
	: _setup(std::move(setup)), _random(seed), _field{ *_setup.info->GameTable, _setup.info->GameConfig,
		  _setup.info->BattleConfig, _random, _setup.battleType, _setup.stage },
	  _player(*_setup.info, _field), _stored(&kNoAnswer)
{
	// The lists point into the setup's own containers, so no fighter may be added to or removed
	// from those once the battle exists.
	for (Fighter& ally : _setup.allies)
		_field.AllyUnitList.push_back(&ally);
	for (Fighter& enemy : _setup.enemies)
		_field.EnemyUnitList.push_back(&enemy);
	_field.LastRound = _setup.stage ? _setup.stage->Round : 1;
	if (_setup.battleType != eBattleType::QUEST_ARENA_BATTLE && _setup.battleType != eBattleType::QUEST_ARENA_TOWER)
	{
		_field.TacticsRaidLevel = 1;
		for (const TacticsRewardRow& rank : _field.GameTable.TacticsRewards)
			_field.TacticsRaidMaxLevel = std::max(_field.TacticsRaidMaxLevel, rank.RwdRank);
	}
	_engine = std::make_unique<BOExecuteManager>(_field);
}

// Defined here because the engine's class is only declared in the header, and unique_ptr needs the
// full type to delete it.
BattleModel::~BattleModel() = default;

const Fighter* BattleModel::FindFighter(int64_t battleUnitId) const
{
	// The round first: in an old recording, the waves of a stage may share their ids.
	if (const Fighter* active = _field.GetActiveUnit(battleUnitId))
		return active;
	// These hold every fighter of the battle, so enemies that NextRound has dropped from the list
	// are still found.
	for (const auto* team : { &_setup.allies, &_setup.enemies })
		if (const auto found = std::ranges::find(*team, battleUnitId, &Fighter::BattleUnitID); found != team->end())
			return &*found;
	return nullptr;
}

// Replays -------------------------------------------------------------------------------------------------------------

const BattleActionData& BattleModel::NextStored()
{
	// A null entry uses up its place and counts as an empty answer. Once the list is used up, the
	// position stays at its size.
	const auto& answers = _setup.replay->listBattleActionData;
	const BattleActionData* next = _replayed < answers.size() ? answers[_replayed++].get() : nullptr;
	_stored = next ? next : &kNoAnswer;
	return *_stored;
}

void BattleModel::Record(const BattleActionData& answer, std::span<const QuestUnitActionData> earlier)
{
	if (IsRePlay())
		return;
	// The engine's answer stays untouched; the turn's earlier records are added to the copy alone.
	BattleActionData copy = answer.CopyForReplay();
	if (!copy.ActionList.empty())
	{
		// A replay looks for the flags of all timings in the first group, so the earlier records
		// must go there, and in front to keep their order. Two burns from the turn's start and
		// five later records make one list of seven.
		std::vector<QuestUnitActionData>& records = copy.ActionList.front().QuestUnitActionList;
		records.insert(records.begin(), earlier.begin(), earlier.end());
	}
	_recording.listBattleActionData.push_back(std::make_shared<const BattleActionData>(std::move(copy)));
}

TurnChoice BattleModel::ChooseAsStored() const
{
	if (!_field.CurrentUnit || _stored->ActionList.empty())
		return { eTurnChoice::Pass };
	// The first group is the turn's own action; later groups, such as counters and joins, are
	// played from the answer and need no choice.
	const ActionData& group = _stored->ActionList.front();
	if (group.BattleAction == eBattleAction::NONE)
		return { eTurnChoice::Pass };
	return { eTurnChoice::Act, group.BattleAction, group.MainTargetID };
}

ReplayData BattleModel::GetTowerReplay() const
{
	const GameInfo& info = *_setup.info;
	ReplayData replay = _recording;
	// One place for each deck position; those without a unit keep their default entry.
	replay.AllyUnitInfo.resize(static_cast<size_t>(std::max(0, info.GameConfig.ArenaPvPUnitCnt)));
	// A negative position becomes a huge number in the cast and fails the size check, so it is
	// skipped like one beyond the last place.
	for (const Fighter& ally : _setup.allies)
		if (const UnitRef unit = info.GetUnitData(ally.BattleUnitID);
			unit && static_cast<size_t>(ally.PosIndex) < replay.AllyUnitInfo.size())
			replay.AllyUnitInfo[static_cast<size_t>(ally.PosIndex)] = ArenaUnitInfoData(info, *unit, ally.PosIndex);
	// Set without looking at the outcome, so call this after a win.
	replay.IsWinFlag = true;
	replay.ClearTurn = _field.BattleTurn;
	replay.StageTableID = _setup.stage ? _setup.stage->ID : 0;
	return replay;
}

// Rounds --------------------------------------------------------------------------------------------------------------

void BattleModel::NextRound()
{
	// Or the last round's recovery would overwrite a heal at this round's start.
	_player.AllClearApplyData();
	_field.ActiveUnitList.clear();
	// Takes every enemy off the field, also those still waiting, and drops the dead from the list
	// for good.
	std::erase_if(_field.EnemyUnitList, [](Fighter* enemy) {
		enemy->SetActive(false);
		return enemy->IsDead;
	});
	for (Fighter* enemy : _field.EnemyUnitList)
	{
		// The table counts rounds from 1, the index from 0: index 1 wakes the wave of round 2. An
		// enemy without a monster row enters in each round.
		if (!enemy->MonsterTableData || enemy->MonsterTableData->Round == _field.CurRoundIdx + 1)
			enemy->Reborn(0);
		enemy->CurrentSpd = 0;
	}
	for (Fighter* ally : _field.AllyUnitList)
	{
		// A dead ally keeps its place in the list but does not take part. Buffs, turn count and
		// gauge start afresh, while HP is not touched here.
		ally->SetActive(!ally->IsDead);
		ally->BuffMgr.ClearAllBuff();
		ally->Turn = 0;
		ally->CurrentSpd = 0;
	}
}

void BattleModel::AddActiveUnit()
{
	_field.ActiveUnitList = _field.AllyUnitList;
	// Enemies that wait for a later round are not active and stay out; dead allies are already in
	// the list.
	for (Fighter* enemy : _field.EnemyUnitList)
		if (enemy->IsActive() && !enemy->IsDead)
			_field.ActiveUnitList.push_back(enemy);
	for (Fighter* unit : _field.ActiveUnitList)
		unit->InitSPD();
}

BattleStep BattleModel::BattleStart()
{
	const BattleActionData& answer = IsRePlay() ? NextStored() : _engine->Proc_ReqBattleStart();
	Record(answer);
	return _player.PlayBattleStart(answer);
}

BattleStep BattleModel::PlayStart(const BattleActionData& answer, eBOCheckTimingType timing)
{
	BattleStep step = _player.PlayStart(answer, timing);
	for (Fighter* unit : _field.ActiveUnitList)
		unit->ReSetAction(); // a triggered skill is over, and the turn's action still to come
	return step;
}

BattleStep BattleModel::RoundStart()
{
	const BattleActionData& answer = IsRePlay() ? NextStored() : _engine->Proc_ReqRoundStart();
	Record(answer);
	_turnEndRecords = 0;
	return PlayStart(answer, eBOTiming_RoundStart);
}

// Turns ---------------------------------------------------------------------------------------------------------------

Fighter* BattleModel::GetFastUnit() const
{
	Fighter* fastest = nullptr;
	// On equal gauges the earlier unit in the list wins, because only a greater value replaces it:
	// of 90, 100 and 100 the second is taken.
	for (Fighter* unit : _field.ActiveUnitList)
		if (unit->IsActive() && !unit->IsDead && (!fastest || unit->CurrentSpd > fastest->CurrentSpd))
			fastest = unit;
	return fastest;
}

/// Whether skills went off at a turn's start. The engine then begins the turn's action with a new answer.
static bool IsOpening(const BattleActionData& answer)
{
	return answer.ActionList.size() > 1 && answer.ActionList.front().BattleAction == eBattleAction::NONE &&
		FindEndFlag(answer, eBOTiming_TurnStart) == eBattleEndFlag::NONE;
}

BattleStep BattleModel::TurnStart()
{
	_questAction = eBattleAction::NONE;
	_turnStartRecords.clear();
	_turnEndRecords = 0;
	const BattleActionData* answer = nullptr;
	// A reference to the field's pointer, so both branches below set the battle's current unit.
	Fighter*& unit = _field.CurrentUnit;
	if (IsRePlay())
	{
		answer = &NextStored();
		unit = answer->ActionList.empty() ? nullptr : _field.GetActiveUnit(answer->ActionList.front().CurActionUnitID);
	}
	else if ((unit = GetFastUnit()))
	{
		// The gauge is spent before the engine is asked, so the engine already sees the unit at 0.
		unit->CurrentSpd = 0;
		answer = &_engine->Proc_ReqTurnStart(*unit);
	}
	else
	{
		// The current unit is null now, and TurnEnd answers that with BattleLose.
		Log::Error("Battle: nobody is left to take a turn");
		return {};
	}

	_player.SortActiveUnits();
	_player.AllClearApplyData();
	// Decides three things below: how the step is played, whether the answer is recorded at once,
	// and whether a replay must fetch another one.
	const bool isOpening = IsOpening(*answer);
	BattleStep step = isOpening ? PlayStart(*answer, eBOTiming_TurnStart) : _player.PlayTiming(*answer, eBOTiming_TurnStart);
	_player.AllClearApplyData();
	step.endFlag = FindEndFlag(*answer, eBOTiming_TurnStart);
	// Adds 1 for a real answer and 0 for a missing one, so a replay that has run out does not
	// raise the turn count.
	_field.BattleTurn += answer != &kNoAnswer;
	if (unit)
		unit->Turn++;
	// An opening is stored as an answer of its own, since the action follows in a new one.
	// Otherwise the start's records wait for TurnEnd, which stores them together with the turn.
	if (isOpening)
		Record(*answer);
	else if (step.endFlag == eBattleEndFlag::NONE && !answer->ActionList.empty())
		_turnStartRecords = answer->ActionList.front().QuestUnitActionList;
	// The counterpart of the separate recording above: the later steps of the turn read the second
	// answer. If the opening already holds a flag for the turn's end, there is no second one to
	// fetch.
	if (isOpening && IsRePlay() && FindEndFlag(*answer, eBOTiming_TurnEnded) == eBattleEndFlag::NONE)
		NextStored(); // the turn itself
	if (step.endFlag == eBattleEndFlag::NONE && IsDecided())
		step.endFlag = eBattleEndFlag::TurnStartToEnd;
	return step;
}

/// Skills that were triggered at the start of a round or turn may have left nothing to choose.
bool BattleModel::IsDecided() const
{
	using enum eBattleUnitType;
	// At least one unit must be dead, because AllDeadCheck also holds for a side that has nobody
	// in the list.
	return std::ranges::any_of(_field.ActiveUnitList, &Fighter::IsDead) &&
		((_field.CurrentUnit && _field.CurrentUnit->IsDead) || _field.AllDeadCheck(Player) || _field.AllDeadCheck(Monster));
}

TurnChoice BattleModel::Choose(eBattleAutoType autoType, int64_t focusId)
{
	if (IsRePlay())
		return ChooseAsStored();
	if (!_field.CurrentUnit)
		return { eTurnChoice::Pass };
	// A focus that is not in this round becomes null, which is the same as no focus.
	return ChooseTurn(_field, *_field.CurrentUnit, autoType, _field.GetActiveUnit(focusId));
}

/// Whether it is somebody's HP, ATK or the like that decides.
static bool IsRanked(eBOTargetType target)
{
	// A range over the enum's order: a value inserted between these two counts as ranked too.
	return eBOTargetType::eBOTarget_HpLessAlly <= target && target <= eBOTargetType::eBOTarget_TurnGaugeMoreEnemy;
}

FighterList BattleModel::GetRankedTargets(eBattleAction action) const
{
	Fighter* unit = _field.CurrentUnit;
	const BattleUnitSkillParameter* skill = unit ? unit->GetUnitSkillParameter(action) : nullptr;
	if (!skill)
		return {};
	const std::vector<BattleOptionData>& options = unit->BattleOption.BattleOptionList;
	// The skill's first option at action time speaks for the whole skill; if that one is not
	// ranked, later options are not considered.
	const auto first = std::ranges::find_if(options, [skill](const BattleOptionData& option) {
		return option.SkillID == skill->Skill_ID && option.BOCheckTimingType == eBOTiming_Action;
	});
	if (first == options.end() || !IsRanked(first->BOTargetType))
		return {};
	return GetBOTarget(_engine->Context(), *first, *unit, {});
}

BattleStep BattleModel::UnitActionBefore(eBattleAction action, int64_t pickId, int64_t actorId)
{
	Fighter* unit = actorId != 0 ? _field.GetActiveUnit(actorId) : _field.CurrentUnit;
	if (_questAction != eBattleAction::NONE || action == eBattleAction::NONE)
		return {};
	// A replay may go on without a skill slot, because the stored answer already says what the
	// action did. A fought battle needs the slot to ask the engine.
	const BattleUnitSkillParameter* slot = unit ? unit->GetUnitSkillParameter(action) : nullptr;
	if (!slot && !(unit && IsRePlay()))
	{
		Log::Error("Battle: nobody is there to use " + std::string(EnumName(action)));
		return {};
	}
	// A skill that is still locked falls back to the basic attack.
	_questAction = slot ? slot->ActionType : action;
	// Replaces the unit that TurnStart chose, so the action and the turn's end belong to the given
	// actor.
	_field.CurrentUnit = unit;
	_field.PickUnit = _field.GetActiveUnit(pickId);
	_turnEndRecords = 0;
	unit->SetCurrentAction(_questAction);
	return _player.PlayTiming(
		IsRePlay() ? *_stored : _engine->Proc_ReqUnitActionBefore(_questAction, *unit, _field.PickUnit), eBOTiming_ActionBefore);
}

BattleStep BattleModel::UnitAction()
{
	if (_questAction == eBattleAction::NONE)
		return {};
	if (IsRePlay())
		return _player.PlayAction(*_stored);
	// A skill triggered before the action has taken the place of the committed one.
	Fighter& unit = *_field.CurrentUnit;
	const BattleUnitSkillParameter* skill = unit.Current_ActionPar();
	return _player.PlayAction(_engine->Proc_ReqUnitAction(skill ? skill->ActionType : _questAction, unit, _field.PickUnit));
}

BattleStep BattleModel::UnitActionAfter()
{
	// No committed action is needed, because this step also follows a turn that ended at its
	// start; the engine then gets NONE.
	if (!_field.CurrentUnit)
		return {};
	return _player.PlayActionAfter(
		IsRePlay() ? *_stored : _engine->Proc_ReqUnitActionAfter(_questAction, *_field.CurrentUnit, _field.PickUnit));
}

bool BattleModel::IsTacticsTurnLimit() const
{
	if (_field.BattleType != eBattleType::QUEST_TACTICS_ANALYSIS || _field.MaxTurn() < 1)
		return false;
	// The limit counts the boss's own turns, not the battle's. With a limit of 10 it is reached at
	// the end of the turn in which the boss's count becomes 10. Without a boss the count is 0,
	// which never reaches a limit of 1 or more.
	const auto boss = std::ranges::find_if(_field.ActiveUnitList, &Fighter::IsBoss);
	return _field.MaxTurn() <= (boss != _field.ActiveUnitList.end() ? (*boss)->Turn : 0);
}

/// Before the turn's end is asked for, because the gauges of the dead take part in its advance.
static void Bury(BattleField& field)
{
	for (Fighter* unit : field.ActiveUnitList)
		if (unit->IsDead)
		{
			unit->SetHP(0);
			// Already buried, perhaps in an earlier round, as dead allies stay in the list. Going
			// on would overwrite the round of death.
			if (!unit->IsActive())
				continue;
			unit->SetActive(false);
			unit->CurrentSpd = kDeadGauge;
			unit->DeadRound = field.CurRoundIdx;
		}
}

BattleStep BattleModel::TurnEnd()
{
	using enum eBattleEndFlag;
	Bury(_field);
	if (!IsRePlay() && !_field.CurrentUnit)
		return { .endFlag = BattleLose };
	const BattleActionData& answer = IsRePlay() ? *_stored : _engine->Proc_ReqTurnEnd(*_field.CurrentUnit);
	// Comes before the turn limit is tested, so the recording contains the last turn as well.
	Record(answer, _turnStartRecords);
	_player.ResetJoinData();
	if (IsTacticsTurnLimit())
		return { .endFlag = _field.AllDeadCheck(eBattleUnitType::Player) ? BattleLose : BattleWin, .isTurnLimit = true };

	// A fought battle takes the flag as the engine gave it. A replay keeps a win or a loss, but
	// works out the rest from what is left: with 12 answers stored, 11 taken give NextTurn and 12
	// taken give NONE. NextRound needs a further round in the stage, and in a replay the round
	// index is raised here.
	eBattleEndFlag flag = FindEndFlag(answer, eBOTiming_TurnEnded);
	if (IsRePlay() && flag == NextRound && _field.CurRoundIdx + 1 >= _field.LastRound)
		flag = NONE; // the stage has no such round
	else if (IsRePlay() && flag == NextRound)
		_field.AddNextRound();
	else if (IsRePlay() && flag != BattleWin && flag != BattleLose)
		flag = _replayed < _setup.replay->listBattleActionData.size() ? NextTurn : NONE;

	BattleStep step;
	// The records of the turn's end are applied only if the battle goes on.
	if (flag == NextTurn || flag == NextRound)
	{
		step = _player.PlayTiming(answer, eBOTiming_TurnEnded, _turnEndRecords);
		// Remembered for a second TurnEnd in the same turn, which passes the number on so that the
		// same records are not applied twice. TurnStart, RoundStart and UnitActionBefore set it
		// back to 0. The player must return at least one group here.
		_turnEndRecords = static_cast<size_t>(std::ranges::count(
			step.groups.front().data.QuestUnitActionList, eBOTiming_TurnEnded, &QuestUnitActionData::CheckTimingType));
	}
	step.endFlag = flag;
	for (Fighter* unit : _field.ActiveUnitList)
		unit->ReSetAction();
	return step;
}

int BattleModel::GetStars() const
{
	// Yellow stars are worked out from the state of the allies, purple ones come ready from the
	// setup, and any other type earns 0. The outcome is not tested here.
	if (!_setup.stage)
		return 0;
	if (_setup.stage->StarType == eStarType::YELLOW_STAR)
		return CheckQuestMission(*_setup.info->GameClientTable, _setup.stage->StarGroupID, _field.AllyUnitList);
	return _setup.stage->StarType == eStarType::PURPLE_STAR ? _setup.challengeCount : 0;
}

// Tutorial and QA -----------------------------------------------------------------------------------------------------

void BattleModel::SetTurnGauge(int64_t battleUnitId, float gauge)
{
	if (Fighter* unit = _field.GetActiveUnit(battleUnitId))
		unit->CurrentSpd = gauge;
	else
		Log::Error("Battle: unit " + std::to_string(battleUnitId) + " is not in this round");
}

// The leading colons reach the free function; without them the name would mean this method.
void BattleModel::SortUnitWithSpeed() { ::SortUnitWithSpeed(_field.BattleConfig, _field.ActiveUnitList); }

void BattleModel::SetUnitRelationSkillGauge(bool isAlly, std::span<const int> tableIds, int senderTableId, float gauge)
{
	::SetUnitRelationSkillGauge(_field, isAlly, tableIds, senderTableId, gauge);
}

bool BattleModel::WaitsForPlayer() const
{
	// TurnStart clears the committed action, and UnitActionBefore sets it, which closes this
	// window for the rest of the turn.
	return !IsRePlay() && _questAction == eBattleAction::NONE && _field.CurrentUnit && _field.CurrentUnit->IsPlayer();
}

BattleStep BattleModel::QATestAddBuff(int64_t targetId, int64_t casterId, eBuffType type, float value, int turns)
{
	// Outside the player's choice the target stays null, so the engine is not asked and the step
	// is empty.
	Fighter* target = WaitsForPlayer() ? _field.GetActiveUnit(targetId) : nullptr;
	return target ? _player.PlayOn(_engine->QATestAddBuff(targetId, casterId, type, value, turns), *target) : BattleStep();
}

BattleStep BattleModel::QATestClearBuff(int64_t targetId, bool isDeBuff)
{
	Fighter* target = WaitsForPlayer() ? _field.GetActiveUnit(targetId) : nullptr;
	return target ? _player.PlayOn(_engine->QATestClearBuff(targetId, isDeBuff), *target) : BattleStep();
}
