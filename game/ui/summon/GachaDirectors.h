/// The directors of a summon: the gate that opens, and the stages on which units and weapons are introduced.
/// tools/directors/gacha.py makes their templates and timelines; GachaPlays.h plays them.
#pragma once

#include "engine/render/Camera.h"
#include "game/screens/director/Director.h"
#include "schema/AnimationEnums.h"
#include "schema/UnitEnums.h"

#include <optional>

class DravixUnit;
struct cGachaInfoData;
struct cGachaUnitInfo;
struct UnitRow;

/// Base of the two gates. Their timelines hold a variant for each rarity under the group "Grade_Division".
class GateDirector : public Director
{
protected:
	/// Mutes all variants but those that hint at this rarity. NONE leaves the timeline as it was authored.
	void SetGachaDivision(eRarityType highGrade) const;
	/// Hides what the last play has left: a muted track switches nothing off.
	void Rewind() const;
};

/// Lets a card for each unit of GameInfo::PortalResultData fly out of the gate.
class UnitGachaDirector : public GateDirector
{
	FIELDS(UnitGachaDirector, kSpawnerList, kSpawnerOne, kGachaCamera, kIsOnce, openTime, openStep, cardStep)

public:
	/// Before every play: places the present result's effects.
	Task Init() override;
	void GachaEnd();
	/// The number of the card that the player has tapped, whose unit he wants to see first.
	std::optional<int> TappedCard() const { return _tappedCard; }

protected:
	Task EndDirector() override;
	void OnFrame() override;
	void OnLateFrame() override;

private:
	/// Gives the highest rarity of a draw of several.
	eRarityType LoadUnits();
	void PlaceEffects(Object& spawner, eRarityType rarity, const Vec3& offset);
	bool IsOpen(size_t card) const { return GetTime() >= openTime + openStep * static_cast<float>(card); }
	void DeleteUnit();

	std::vector<Object*> kSpawnerList; // each with an FSound
	Optional<Object> kSpawnerOne;
	Camera* kGachaCamera = nullptr;
	bool kIsOnce = false;
	float openTime = 0; // seconds until the first card shows its colour
	float openStep = 0; // and from card to card
	Vec3 cardStep;      // from the first card to the next column and row

	std::vector<Ref<Object>> _effectList, _openEffectList;
	std::optional<int> _tappedCard;
	bool _isLoaded = false;
	float _writtenFieldOfView = 0;
};

class UnitWeaponGachaDirector : public GateDirector
{
	COMPONENT(UnitWeaponGachaDirector)

public:
	Task Init() override;
};

/// What a unit says on the podium. A rare one has said the joining line before, out of the dark (UIUnitJoinPopup).
struct PodiumLine
{
	explicit PodiumLine(const UnitRow& unit);

	std::string text;  // its key
	std::string voice; // its address
};

/// Stands one unit on the podium, in its rarity's light, and plays its two intro animations.
class UnitGachaIntroDirector : public Director
{
	FIELDS(UnitGachaIntroDirector, kUnitPos, kRndTypeObjs, kRareBottomEffect, kEpicBottomEffect, kLegendBottomEffect, speakTime)

public:
	/// Takes the model over, and holds the first frame until Play.
	void SetGachaIntro(DravixUnit& unit, const cGachaUnitInfo& info);
	void Play() override;
	void DestroyAllUnits();

private:
	Task Speak();

	Object* kUnitPos = nullptr;
	std::vector<Object*> kRndTypeObjs; // one for each variant of cGachaUnitInfo
	Object *kRareBottomEffect = nullptr, *kEpicBottomEffect = nullptr, *kLegendBottomEffect = nullptr;
	float speakTime = 0;

	Ref<DravixUnit> _introUnit;
	eAnimation _beforeAnim{}, _afterAnim{};
	TaskSlot _aniCr, _voice;
};

/// The backdrop of a weapon, whose model the banner shows.
class UnitWeaponGachaIntroDirector : public Director
{
	FIELDS(UnitWeaponGachaIntroDirector, kRareBottomEffect, kEpicBottomEffect, kLegendBottomEffect)

public:
	/// Holds the first frame until Play.
	void SetWeaponIntro(eRarityType rarity);

private:
	Object *kRareBottomEffect = nullptr, *kEpicBottomEffect = nullptr, *kLegendBottomEffect = nullptr;
};

/// Places and lights a model as its display settings say.
void StageUnit(DravixUnit& unit, Object& parent, Light& light, const cGachaInfoData& data);
/// Plays the first animation, and after it the second if that is another.
Task UnitPlayAni(Ref<DravixUnit> unit, eAnimation before, eAnimation after);

/// Uploads its textures and readies their shaders while a transition plays, one in each frame: at its first sight they would
/// all fall into the same frame.
void WarmUp(const Object& root);
