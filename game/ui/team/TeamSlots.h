/// Small rows of the screens before a battle: star goals, tower restrictions, and the marks of a team's bonuses.
#pragma once

#include "engine/widget/Grid.h"
#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "engine/widget/UIEvents.h"
#include "game/screens/FSlot.h"

#include <functional>

struct ChallengeMissionRow;

/// Lets a card of the team be dragged to another place. Template: Team/Place.
class DeckPlace : public Component, public TouchListener
{
	COMPONENT(DeckPlace)

public:
	/// `drop` gets the pixel where the card was let go; by then it is back in its place. Null, and it stays there.
	void SetDrop(std::function<void(const Vec2& pixel)> drop) { _drop = std::move(drop); }

private:
	bool WantsDrag(const UITouch& /*touch*/) override { return _drop != nullptr; }
	void OnDragStart(const UITouch& touch) override;
	void OnDrag(const UITouch& touch) override;
	void OnDragEnd(const UITouch& touch) override;
	void OnDeactivated() override { Lift(false); }
	void Lift(bool isLifted);

	std::function<void(const Vec2& pixel)> _drop;
	Vec3 _home{ 0 };
	Vec2 _grip{ 0 }; // from the finger to the card's middle
	bool _isLifted = false;
};

/// One star condition. Template: Slot/BattleDetailMissionSlot, 440 x 28.
class UIBattleDetailMissionSlot : public FSlot
{
	FIELDS(UIBattleDetailMissionSlot, kSprite, kLabel)

public:
	void UpdateSlot(bool cleared, std::string_view text);

private:
	Sprite* kSprite = nullptr;
	Label* kLabel = nullptr;
};

/// One restriction of a tower floor. Template: Slot/BattleLimitListSlot, 640 x 64.
class UIBattleLimitListSlot : public FSlot
{
	FIELDS(UIBattleLimitListSlot, kLimitLabel, kBgSpr, kOnSpr)

public:
	/// Null says that there is none.
	void UpdateSlot(const ChallengeMissionRow* restriction);

private:
	Label* kLimitLabel = nullptr;
	Sprite *kBgSpr = nullptr, *kOnSpr = nullptr;
};

/// A team member's weekday, which shines while the team earns a weekday bonus.
class UIBattleDetailDispositionSlot : public FSlot
{
	FIELDS(UIBattleDetailDispositionSlot, kSprite, kTweenObj, kParticle)

public:
	void UpdateSlot(int disposition, const Color& color, bool playParticles);

private:
	Sprite *kSprite = nullptr, *kParticle = nullptr;
	Object* kTweenObj = nullptr;
};

/// The faces of a team member's partners in a relation.
class UIBattleDetailRelationSkillSlot : public FSlot
{
	FIELDS(UIBattleDetailRelationSkillSlot, kCharList, kCharTexList, kFrameList)

public:
	/// Hidden without any.
	void UpdateSlot(const std::vector<int>& unitIds);

private:
	std::vector<Object*> kCharList;
	std::vector<Picture*> kCharTexList;
	std::vector<Sprite*> kFrameList;
};

class UIUnitTypeEffListSlot : public FSlot
{
	FIELDS(UIUnitTypeEffListSlot, kEffList)

public:
	/// Hidden for what is no attribute.
	void UpdateSlot(int type);

private:
	std::vector<Object*> kEffList; // by attribute, from Destruction
};

/// The attribute bonus of a team, as a row of shining icons.
class UIUnitTypeEffUnit : public FUnit
{
	FIELDS(UIUnitTypeEffUnit, kEffList, kGrid)

public:
	void UpdateUnit(int count, int type) { Show(std::vector<int>(static_cast<size_t>(count), type)); }
	void UpdateAllDiffType() { Show({ 1, 2, 3, 4 }); }

private:
	void Show(const std::vector<int>& types);

	std::vector<UIUnitTypeEffListSlot*> kEffList;
	Grid* kGrid = nullptr;
};
