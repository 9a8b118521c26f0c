#include "game/battle/model/TeamAdvice.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Format.h"
#include "game/base/FLocalizeString.h"
#include "game/battle/model/Odds.h"
#include "game/rules/ArtifactPlans.h"
#include "game/rules/DeckEditing.h"
#include "game/rules/Decks.h"
#include "game/rules/Growth.h"
#include "game/rules/Names.h"
#include "game/rules/ResearchPlans.h"
#include "game/rules/UnLock.h"

std::string NamesOf(const GameInfo& info, const std::vector<const UnitData*>& units)
{
	std::vector<std::string> names;
	for (const UnitData* unit : units)
		names.push_back(info.Texts.GetText(unit->TableData->Name));
	return ListNames(info, names);
}

std::vector<const UnitData*> ListDisadvantaged(const GameInfo& info, const BattlePlan& plan)
{
	const std::vector<eUnitAttributeType> enemies = GetEnemyAttributes(info, plan);
	std::vector<const UnitData*> team = GetDeckUnits(info, plan.deck);
	std::erase_if(team, [&](const UnitData* unit) {
		return GetMatchup(info, unit->TableData->AttributeType, enemies).weak <= std::ssize(enemies) / 2;
	});
	return team;
}

/// The element that most of the enemies are weak against.
static eUnitAttributeType FindBestElement(const GameInfo& info, const BattlePlan& plan)
{
	using enum eUnitAttributeType;
	const std::vector<eUnitAttributeType> enemies = GetEnemyAttributes(info, plan);
	const auto most = static_cast<int>(enemies.size() / 2);
	for (const eUnitAttributeType type : { Balance, Agility, Technique, Destruction })
		if (GetMatchup(info, type, enemies).strong > most)
			return type;
	return NONE;
}

/// The strongest at home with the element that the team could need, and no copy of whoever is in it.
static UnitRef FindMissingPupil(const GameInfo& info, const BattlePlan& plan)
{
	const eUnitAttributeType best = FindBestElement(info, plan);
	const std::vector<const UnitData*> team = GetDeckUnits(info, plan.deck);
	const auto isInTeam = [&team](const UnitRef& unit) {
		return std::ranges::any_of(team, [&unit](const UnitData* member) { return member->TableID == unit->TableID; });
	};
	UnitRef strongest;
	for (const UnitRef& unit : info.UnitList)
		if (unit->TableData->AttributeType == best && !isInTeam(unit) && MayField(info, plan, *unit) &&
			(!strongest || unit->GetUnitPower(info) > strongest->GetUnitPower(info)))
			strongest = unit;
	return strongest;
}

bool WouldHelpOnceTrained(const GameInfo& info, const BattlePlan& plan, const UnitData& unit)
{
	UnitData trained = unit;
	trained.Level = GetUnitLevelCap(info, unit.Grade);
	return WouldHelp(info, plan, trained);
}

struct ElementAdvice
{
	std::string text;
	UnitRef pupil; // whom it names and who should be trained
};

/// Names the best element and who has it if the team could need more of it, and whoever is weak against most of the enemies.
static ElementAdvice AdviseElement(const GameInfo& info, const BattlePlan& plan)
{
	const eUnitAttributeType best = FindBestElement(info, plan);
	const std::vector<const UnitData*> weak = ListDisadvantaged(info, plan);
	const bool isMissing = std::ranges::none_of(
		GetDeckUnits(info, plan.deck), [best](const UnitData* unit) { return unit->TableData->AttributeType == best; });
	ElementAdvice advice;
	const UnitRef missing = FindMissingPupil(info, plan);
	if (best != eUnitAttributeType::NONE && (isMissing || !weak.empty()) &&
		(!missing || WouldHelpOnceTrained(info, plan, *missing)))
	{
		const std::string who = missing ? Format(" ({0})", info.Texts.GetText(missing->TableData->Name)) : "";
		advice = { info.Texts.GetText("Defeat_BestElement", info.Texts.GetText(EnumText(best)) + who), missing };
	}
	if (!weak.empty())
		advice.text += (advice.text.empty() ? "" : "\n") + info.Texts.GetText("Defeat_WeakPupils", NamesOf(info, weak));
	return advice;
}

std::vector<const UnitData*> ListBeginners(const GameInfo& info, const BattlePlan& plan)
{
	std::vector<const UnitData*> team = GetDeckUnits(info, plan.deck);
	const int enemyLevel = GetEnemyLevel(info, plan);
	std::erase_if(team, [&](const UnitData* unit) { return !IsBeginner(info, *unit, enemyLevel); });
	return team;
}

/// Once no level helps any more, cores are nearest: even plain ones do more than nothing.
static std::vector<const UnitData*> ListWithoutCores(const GameInfo& info, const BattlePlan& plan)
{
	if (info.ArtifactList.empty() && !IsCheckContentOpen(info, EnumName(eScreen::ForgePopup), false)) // nobody has told of them
		return {};
	std::vector<const UnitData*> team = GetDeckUnits(info, plan.deck);
	std::erase_if(team, [&info](const UnitData* unit) { return unit->IsEquipArtifact(info); });
	return team;
}

/// Fewer are no help.
static constexpr int kSomeLevels = 5;

/// Those whom spare pupils would raise by some levels.
static std::vector<const UnitData*> ListWhoSparePupilsTrain(const GameInfo& info, const BattlePlan& plan)
{
	std::vector<const UnitData*> team = GetDeckUnits(info, plan.deck);
	std::erase_if(team, [&info](const UnitData* unit) {
		return GetLevelFromPupils(info, info.GetUnitData(unit->UnitUID)) < unit->Level + kSomeLevels;
	});
	return team;
}

/// Who is without, and where cores are to be had if none lies in the bag.
static std::string MissingCores(const GameInfo& info, const std::vector<const UnitData*>& bare)
{
	const std::string names = info.Texts.GetText("Defeat_NoCores", NamesOf(info, bare));
	if (std::ranges::any_of(bare, [&info](const UnitData* unit) { return FindPartToFill(info, *unit) != eArtifactType::NONE; }))
		return names;
	const int count = CountForgeableCores(info);
	return names + "\n" + (count > 0 ? info.Texts.GetText("Defeat_ForgeCores", count) : info.Texts.GetText("Defeat_FindCores"));
}

static std::string CoreAdvice(const GameInfo& info, const BattlePlan& plan, const std::vector<const UnitData*>& bare)
{
	std::string text = MissingCores(info, bare);
	if (const std::vector<const UnitData*> others = ListWhoSparePupilsTrain(info, plan); !others.empty())
		text += "\n" + info.Texts.GetText("Defeat_SparePupils", NamesOf(info, others));
	return text;
}

/// Whether the bag has enough notes for a level of one of them.
static bool CanTrainAny(const GameInfo& info, const std::vector<const UnitData*>& units)
{
	return std::ranges::any_of(
		units, [&info](const UnitData* unit) { return GetLevelFromItems(info, info.GetUnitData(unit->UnitUID)) > unit->Level; });
}

/// What the better team has that the other lacks: other pupils, or the same ones behind another leader.
static std::string DescribeBetter(const GameInfo& info, const DeckData& better, const DeckData& deck)
{
	const std::vector<const UnitData*> team = GetDeckUnits(info, better), before = GetDeckUnits(info, deck);
	return std::ranges::is_permutation(team, before) ? info.Texts.GetText("Defeat_OtherLeader", NamesOf(info, { team.front() }))
													 : info.Texts.GetText("Defeat_BetterAtHome");
}

/// Whom the team could take along at once, or a much stronger one in its place. Empty if nobody would help.
static std::string BetterTeamAdvice(const GameInfo& info, const BattlePlan& plan, const Forecast& now)
{
	constexpr float kMuch = 1.3f;
	if (plan.IsRoguelite())
		return "";
	BattlePlan filled = plan, best = plan;
	// Training wins a star, too.
	const bool isTooSmall = IsTooSmallYet(info, plan) && !CanTrainAny(info, GetDeckUnits(info, plan.deck));
	if (isTooSmall || !IsDeckComplete(info, plan))
		FillWithBest(info, filled, ListPickerUnits(info, plan, {}, true).eligible);
	const auto power = [&](const BattlePlan& other) { return static_cast<float>(GetDeckPower(info, &other.deck)); };
	const bool isTooWeak = power(plan) < static_cast<float>(GetStageEnemies(info, plan).power);
	const bool hasMuchStronger = isTooWeak && StrengthenDeck(info, best) && power(best) > power(filled) * kMuch;
	const int missing = GetDeckUnitCnt(filled.deck) - GetDeckUnitCnt(plan.deck);
	if (hasMuchStronger)
		return info.Texts.GetText("Defeat_BetterAtHome");
	if (const auto better = missing == 0 ? FindBetterTeam(info, plan, now) : std::nullopt)
		return DescribeBetter(info, *better, plan.deck);
	return missing > 0 ? info.Texts.GetText("Defeat_FreePlaces", missing) : "";
}

/// The guide's page on what this team lacks most.
static int GetGuidePage(const GameInfo& info, const BattlePlan& plan)
{
	const int enemyLevel = GetEnemyLevel(info, plan);
	// Rare pupils have much power before they have learnt anything.
	const bool isTooWeak = IsTooWeak(GetDeckPower(info, &plan.deck), GetStageEnemies(info, plan).power);
	const std::vector<const UnitData*> team = GetDeckUnits(info, plan.deck);
	if (std::ranges::any_of(team, [&](const UnitData* unit) {
			return unit && unit->Level + kSomeLevels <= GetUnitLevelCap(info, unit->Grade) &&
				(isTooWeak || unit->Level < enemyLevel);
		}))
		return 1;
	return isTooWeak || AdviseElement(info, plan).text.empty() ? 2 : 3;
}

/// The lowest first, and without those whom these enemies beat anyway, unless only they can still learn or are there at all.
static std::vector<const UnitData*> ListTrainees(const GameInfo& info, const BattlePlan& plan)
{
	const auto canLearn = [&info](const UnitData* unit) { return unit->Level < GetUnitLevelCap(info, unit->Grade); };
	std::vector<const UnitData*> team = GetDeckUnits(info, plan.deck), others = team;
	const std::vector<const UnitData*> weak = ListDisadvantaged(info, plan);
	std::erase_if(others, [&weak](const UnitData* unit) { return std::ranges::count(weak, unit) > 0; });
	if (!others.empty() && (std::ranges::any_of(others, canLearn) || std::ranges::none_of(team, canLearn)))
		team = others;
	std::ranges::stable_sort(team, {}, [](const UnitData* unit) { return unit->Level; });
	return team;
}

static std::vector<UnitRef> Share(const GameInfo& info, const std::vector<const UnitData*>& units)
{
	std::vector<UnitRef> shared;
	for (const UnitData* unit : units)
		shared.push_back(info.GetUnitData(unit->UnitUID));
	return shared;
}

/// Somebody at home who could become stronger at once than anybody in the team, by what lies in the bag or by spare pupils.
static UnitRef FindTalent(const GameInfo& info, const BattlePlan& plan)
{
	const std::vector<UnitData> talents = ListTalents(info, plan);
	if (talents.empty())
		return nullptr;
	const UnitData& talent = talents.front();
	const bool isStrongest = std::ranges::all_of(GetDeckUnits(info, plan.deck), [&](const UnitData* unit) {
		UnitData trained = *unit;
		trained.Level = std::max(unit->Level, GetLevelAtHand(info, info.GetUnitData(unit->UnitUID)));
		return trained.GetUnitPower(info) < talent.GetUnitPower(info);
	});
	return isStrongest && WouldHelp(info, plan, talent) ? info.GetUnitData(talent.UnitUID) : nullptr;
}

std::string DescribeTraining(const GameInfo& info, const BattlePlan& plan, const UnitData& pupil)
{
	const bool isAtHome = plan.SlotOf(plan.KeyOf(pupil)) == kNoSlot;
	return info.Texts.GetText(isAtHome ? "Defeat_Talent" : "Defeat_TrainFirst", NamesOf(info, { &pupil }));
}

std::string DescribeGain(const GameInfo& info, const Forecast& now, const Forecast& later)
{
	return later.stars - now.stars > later.wins - now.wins ? info.Texts.GetText("Team_MoreStars", now.stars, later.stars)
														   : info.Texts.GetText("Team_MoreWins", now.wins, later.wins);
}

static TeamAdvice FindAdvice(const GameInfo& info, const BattlePlan& plan, bool hasSavedSkills)
{
	using enum TeamAdvice::eCure;
	const int power = GetDeckPower(info, &plan.deck), suggested = GetStageEnemies(info, plan).power;
	const Forecast now = GetForecast(info, plan);
	const TeamAdvice useSkills = { Skills, info.Texts.GetText("Defeat_SavedSkills") };
	if (hasSavedSkills && IsMostlyWon(now)) // by trial fights, which save none
		return useSkills;
	if (const std::string others = BetterTeamAdvice(info, plan, now); !others.empty())
		return { Team, others };
	if (hasSavedSkills && !IsTooWeak(power, suggested))
		return useSkills;

	if (const auto training = FindWorthTraining(info, plan, now))
	{
		const UnitData& pupil = *training->pupil;
		return { Levels, DescribeTraining(info, plan, pupil), { info.GetUnitData(pupil.UnitUID) }, 1,
			DescribeGain(info, now, training->later) };
	}
	const int page = GetGuidePage(info, plan);
	const std::vector<UnitRef> trainees = Share(info, ListTrainees(info, plan));
	// Attackers alone have much power, but fall first in a long battle.
	if (power >= suggested && LacksDefender(info, plan.deck) && HasFallenBehind(info, plan)) // or nobody at home would do better
		return { Team, info.Texts.GetText("Defeat_NoDefender"), trainees, page };
	const std::vector<const UnitData*> beginners = ListBeginners(info, plan);
	const bool areAllBeginners = std::ssize(beginners) == GetDeckUnitCnt(plan.deck); // no element makes up for that
	const bool hasBeginners = !beginners.empty() && !areAllBeginners;
	const std::vector<const UnitData*> bare = ListWithoutCores(info, plan);
	const bool canTrain = CanTrainAny(info, hasBeginners ? beginners : GetDeckUnits(info, plan.deck));
	const bool isOpen = !canTrain || now.wins == 0; // else the trial fights have spoken
	if (hasBeginners && isOpen && (bare.empty() || canTrain))
		return { Levels, info.Texts.GetText("Defeat_TrainFirst", NamesOf(info, beginners)), Share(info, beginners), page };
	if (const UnitRef talent = plan.IsRoguelite() ? nullptr : FindTalent(info, plan))
		return { Levels, DescribeTraining(info, plan, *talent), { talent }, 1 };
	if (!bare.empty() && (page == 2 || !isOpen || !canTrain))
		return { Cores, CoreAdvice(info, plan, bare), Share(info, bare), page };
	if (const ElementAdvice elements = areAllBeginners ? ElementAdvice() : AdviseElement(info, plan); !elements.text.empty())
		return { page == 3 ? Team : Training, elements.text, elements.pupil ? std::vector{ elements.pupil } : trainees, page };
	const std::string text = info.Texts.GetText(Format("Guide_1_2_{0}_Desc", page));
	return { Training, bare.empty() ? text : text + "\n" + MissingCores(info, bare), trainees, page };
}

/// Whether research could raise an element of the team, which no pupil's page shows.
static bool CanRaiseElement(const GameInfo& info, const BattlePlan& plan)
{
	return IsCheckContentOpen(info, EnumName(eScreen::AttributeLevelUpPopup), false) &&
		std::ranges::any_of(GetDeckUnits(info, plan.deck),
			[&info](const UnitData* unit) { return CanAdvance(info, unit->TableData->AttributeType); });
}

TeamAdvice GetTeamAdvice(const GameInfo& info, const BattlePlan& plan, bool hasSavedSkills)
{
	TeamAdvice advice = FindAdvice(info, plan, hasSavedSkills);
	const auto hasRoom = [&advice] { return std::ranges::count(advice.text, '\n') < 2; }; // a fourth line would shrink them all
	if (hasRoom() && IsTooSmallYet(info, plan))
		advice.text = info.Texts.GetText("Deck_StarLater", GetOpenStarLimit(info, plan.Row())) + "\n" + advice.text;
	if (hasRoom() && advice.cure != TeamAdvice::eCure::Skills && CanRaiseElement(info, plan))
		advice.text += "\n" + info.Texts.GetText("Defeat_ElementTraining");
	return advice;
}

std::string GetStarAdvice(const GameInfo& info, const BattlePlan& plan, const std::vector<int64_t>& fallen)
{
	std::vector<const UnitData*> trainable = GetDeckUnits(info, plan.deck), bare = ListWithoutCores(info, plan);
	if (trainable.empty())
		return {};
	if (bare.size() == trainable.size())
		bare.clear(); // nobody has any yet, and the others stood
	const int highest = std::ranges::max(trainable, {}, &UnitData::Level)->Level;
	const bool areAlike = std::ranges::all_of(trainable, [highest](const UnitData* unit) { return unit->Level == highest; });
	std::erase_if(trainable, [&](const UnitData* unit) { // whoever is ahead of the others has fallen for another reason
		return !CanTrainAny(info, { unit }) || (unit->Level == highest && !areAlike);
	});
	const bool hasBetter = HasFallenBehind(info, plan); // else the elements can't be helped
	using Cause = std::pair<std::string_view, std::vector<const UnitData*>>;
	const Cause causes[] = { { "Defeat_TrainFirst", ListBeginners(info, plan) },
		{ "Defeat_WeakPupils", hasBetter ? ListDisadvantaged(info, plan) : std::vector<const UnitData*>() },
		{ "Defeat_NoCores", bare }, { "Result_MoreTraining", trainable } };
	for (auto [text, units] : causes)
	{
		std::erase_if(units, [&fallen](const UnitData* unit) { return std::ranges::count(fallen, unit->UnitUID) == 0; });
		if (!units.empty())
			return text == "Defeat_NoCores" ? MissingCores(info, bare) : info.Texts.GetText(text, NamesOf(info, units));
	}
	return {};
}

std::string GetEnemyAdvice(const GameInfo& info, const BattlePlan& plan)
{
	const size_t count = GetRecommendedIds(plan.recommended, eRecType::Unit).size();
	std::string lines;
	for (size_t i = 1; i <= count; i++)
		lines += (i > 1 ? "\n" : "") + info.Texts.GetText(GetAdviceKey(plan, eRecType::Unit, i));
	return lines;
}
