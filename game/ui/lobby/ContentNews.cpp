/*
 * Keeps track of which opened contents the player has heard of, and which still have a lesson to
 * give. Two lists in the settings store hold the contents' Prefab names, each name followed by a
 * slash; a queue in GameInfo::Notes holds what is still to be announced. QueueMissedContents fills
 * the queue, and NoteAnnounced enters a content in both lists. ShowWay and IntroduceContent take
 * it off the lessons once its tutorial has started. The bond stories are separate and use none of
 * these lists.
 */
#include "game/ui/lobby/ContentNews.h"

#include "engine/core/Settings.h"
#include "engine/core/Text.h"
#include "game/base/FSaveData.h"
#include "game/rules/UnLock.h"
#include "game/state/GameInfo.h"
#include "game/ui/common/Messages.h"
#include "game/ui/story/ScenarioMgr.h"
#include "game/ui/tutorial/Tutorial.h"
#include "game/ui/tutorial/TutorialRunner.h"

// Lists of contents, kept on the device. Each account has its own.

static std::string AnnouncedKey(const GameInfo& info) { return "AnnouncedContents." + std::to_string(info.UserData.UUID); }
static std::string LessonsKey(const GameInfo& info) { return "WaitingLessons." + std::to_string(info.UserData.UUID); }

// Whole names are compared, so "Shop" is not found in "ShopEvent/".
static bool IsListed(const GameInfo& info, const std::string& key, const ContentOpenCondRow& content)
{
	const std::string list = info.Settings.Store().GetText(key);
	return std::ranges::count(Split(list, '/'), std::string_view(content.Prefab)) > 0;
}

// Appends without looking for the name: "A/" and B give "A/B/". Callers that want no duplicates
// check first.
static void AddTo(const GameInfo& info, const std::string& key, const ContentOpenCondRow& content)
{
	Settings& store = info.Settings.Store();
	store.SetText(key, Format("{0}{1}/", store.GetText(key), content.Prefab));
}

void QueueMissedContents(const GameInfo& info)
{
	const Settings& store = info.Settings.Store();
	const std::string key = AnnouncedKey(info);
	// Asked once, before the loop: the first AddTo creates the key, and the remaining contents
	// would then be queued as news.
	const bool isNewHere = !store.Has(key); // a veteran needs no tour of what he has used for months
	const std::string announced = store.GetText(key);
	const auto known = Split(announced, '/');
	std::vector<const ContentOpenCondRow*>& queue = GameInfo::Notes().ContentsOpenList;
	// Contents already in the queue are passed over, so this can be called repeatedly without
	// announcing one twice.
	for (const ContentOpenCondRow& content : info.GameClientTable->ContentOpenConds)
		if (IsCheckContentOpen(info, content.Prefab, false) && std::ranges::count(queue, &content) == 0 &&
			std::ranges::count(known, std::string_view(content.Prefab)) == 0)
		{
			if (isNewHere)
				AddTo(info, key, content);
			else
				queue.push_back(&content);
		}
	// Even an empty list is stored. Otherwise the next content to open would be taken for one
	// known long ago, and never be announced.
	if (!store.Has(key))
		info.Settings.Store().SetText(key, "");
}

void NoteAnnounced(const GameInfo& info, const ContentOpenCondRow& content)
{
	AddTo(info, AnnouncedKey(info), content);
	AddTo(info, LessonsKey(info), content);
}

RelationRef FindNewBondStory(const GameInfo& info)
{
	if (!Application::Instance().ConfigData.TutorialFlag || IsTutorial(info))
		return nullptr;
	const std::vector<RelationRef> bonds = GetBookRelations(info); // those with a new story come first
	return !bonds.empty() && bonds.front()->IsCanGetReward() ? bonds.front() : nullptr;
}

void OfferBondStory(const GameInfo& info, const RelationRef& bond)
{
	// One bond with its Flag set is enough to lead to the page. Otherwise the story is offered
	// directly, and the callback holds its own copy of the reference until the player answers.
	if (std::ranges::any_of(info.RelationList, [](const RelationRef& other) { return other->Flag; }))
		FManager::Instance().ShowUI(eScreen::BookRelationPopup);
	else
		AskConfirm(Text("VisualNovel_RelationTitle"), Text("Lobby_BondStory", Text(bond->TableData->Name)),
			[bond] { ScenarioMgr::Instance().ShowRelationVisualNovel(*bond); });
}

// Lessons ------------------------------------------------------------------------------------------------------------

static eTutorialStep FirstStep(const ContentOpenCondRow& content) { return static_cast<eTutorialStep>(content.TutorialID); }

bool CanShowWay(const ContentOpenCondRow& content) { return content.TutorialID > 0 && CanPlayTutorial(FirstStep(content)); }

// Writes the list anew without the name, and so removes every copy of it: "A/B/A/" without A
// becomes "B/".
static void DropLesson(const GameInfo& info, const ContentOpenCondRow& content)
{
	Settings& store = info.Settings.Store();
	const std::string key = LessonsKey(info), before = store.GetText(key);
	std::string left;
	for (const std::string_view name : Split(before, '/'))
		if (!name.empty() && name != content.Prefab)
			left += Format("{0}/", name);
	store.SetText(key, left);
}

void ShowWay(const GameInfo& info, const ContentOpenCondRow& content)
{
	// If the tutorial does not start, the lesson stays on the list for the first visit.
	if (PlayTutorial(FirstStep(content)))
		DropLesson(info, content);
}

/// Of the tutorial that leads there, the first step that explains something. None for the arena and the tower, which greet
/// their visitors themselves.
static std::optional<eTutorialStep> LessonInside(const GameInfo& info, const ContentOpenCondRow& content)
{
	const TutorialRow* row = info.GameClientTable->FindTutorial(FirstStep(content));
	// Follows NextID past the steps that ask for no touch. If the chain ends before another kind
	// of step, there is no lesson. Such steps must not lead back to each other in the table, or
	// this would not end.
	while (row && row->TouchType == eTutorialTouchType::None)
		row = info.GameClientTable->FindTutorial(row->NextID);
	return row ? std::optional(row->ID) : std::nullopt;
}

bool IsUnvisited(const GameInfo& info, std::string_view name)
{
	const ContentOpenCondRow* content = info.GameClientTable->FindContentOpenCond(name);
	return content && IsListed(info, LessonsKey(info), *content) && LessonInside(info, *content);
}

void IntroduceContent(const GameInfo& info, std::string_view name)
{
	const bool isPassing = info.LobbyOpenUI != eMoveToUI::NONE; // on the way back from a battle
	if (Application::Instance().SceneType != eSceneType::Lobby || isPassing || TutorialRunner::Instance().IsPlaying())
		return;
	const ContentOpenCondRow* content = info.GameClientTable->FindContentOpenCond(name);
	if (!content)
		return;
	std::vector<const ContentOpenCondRow*>& queue = GameInfo::Notes().ContentsOpenList;
	const bool isUntold = std::ranges::count(queue, content) > 0;
	const std::optional<eTutorialStep> lesson = LessonInside(info, *content);
	// PlayTutorial stands last because it starts the lesson, which may happen only if all else
	// holds. If it refuses, the queue and the lists stay as they are and the next visit tries
	// again.
	if (!lesson || !(isUntold || IsListed(info, LessonsKey(info), *content)) || !PlayTutorial(*lesson))
		return;
	// Having come here before the announcement, the player needs none: the content is noted as
	// announced and leaves the queue.
	if (isUntold)
		AddTo(info, AnnouncedKey(info), *content);
	std::erase(queue, content);
	DropLesson(info, *content);
}
