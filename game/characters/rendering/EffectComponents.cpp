/*
 * Adapts effects by switching objects, writing material values, following an object or waiting for
 * a timeline. The settings and weapon components share VisibleObj, which passes over references
 * that are empty. They differ in when they look: the light level is read at each activation, the
 * effect level at creation and on QualityRefesh, and the weapon counts only when Init is called.
 * The sprite sheet and the time feed write to shared materials, so whatever else uses those
 * materials changes too.
 */
#include "game/characters/rendering/EffectComponents.h"

#include "engine/animation/TimelinePlayer.h"
#include "game/base/FSaveData.h"

static void VisibleObj(const std::vector<Ref<Object>>& objects, bool visible)
{
	for (const Ref<Object>& object : objects)
		if (object)
			object->SetActive(visible);
}

/// Size in x and y, offset in z and w; row 0 is the top row.
static Vec4 RandomCell(Random& random, int columns, int rows)
{
	// A count below 1 is taken as 1, which keeps the division valid.
	const Vec2 size(1.0f / static_cast<float>(std::max(columns, 1)), 1.0f / static_cast<float>(std::max(rows, 1)));
	const Vec2 cell(random.Range(0, columns), random.Range(0, rows));
	// V grows upwards while rows count downwards: of 4 rows, row 1 starts at 1 - 0.25 - 0.25 =
	// 0.5.
	return { size.x, size.y, cell.x * size.x, 1 - size.y - cell.y * size.y };
}

void AnimationSpriteSheet::OnFrame()
{
	const Drawable* renderer = Owner().Find<Drawable>();
	const MaterialPtr material = renderer != nullptr ? renderer->SharedMaterial() : nullptr;
	if (material == nullptr)
		return;
	const Vec4 main = RandomCell(_random, uvX, uvY);
	material->SetVector("_MainTexOffset", { main.z, main.w, 0, 0 });
	material->SetVector("_MainTexTiling", { main.x, main.y, 0, 0 });
	// Without a sheet for it, the sub texture is shown whole: scale 1, offset 0.
	const Vec4 sub = useSubTex ? RandomCell(_random, subUvX, subUvY) : Vec4(1, 1, 0, 0);
	material->SetTextureOffset("_SubTex", { sub.z, sub.w });
	material->SetTextureScale("_SubTex", { sub.x, sub.y });
}

void EffectLightQualityLevel::OnActivated()
{
	const int level = FSaveData::Instance().GetValueToInteger(eSAVETYPE::GRAPHIC_LIGHT_EFFECT_LEVEL, 0);
	if (level < 0 || level > 2)
		return;
	// The order decides conflicts: an object in both lists of an entry ends up hidden, and a later
	// entry overrides an earlier one.
	for (const eEffectLightObj& entry : level == 0 ? Low : level == 1 ? Middle : High)
	{
		VisibleObj(entry.EnableObjs, true);
		VisibleObj(entry.DisableObjs, false);
	}
}

void EffectQualityLevel::QualityRefesh() const
{
	VisibleObj(kHighEffects, FSaveData::Instance().GetValueToBoolean(eSAVETYPE::GRAPHIC_EFFECT_LEVEL, true));
}

void EffectSyncWeapon::Init(int weaponTID) const
{
	for (const cSyncEffect& variant : SyncEffects)
		VisibleObj({ variant.WeaponEffectRoot }, variant.WeaponTID == weaponTID);
	// The loop has hidden the entry for 0 unless 0 was asked for, so it is shown again only when
	// no variant matched.
	if (std::ranges::count(SyncEffects, weaponTID, &cSyncEffect::WeaponTID) > 0)
		return;
	if (const auto common = std::ranges::find(SyncEffects, 0, &cSyncEffect::WeaponTID); common != SyncEffects.end())
		VisibleObj({ common->WeaponEffectRoot }, true);
}

void EffectUnscaleTime::OnFrame()
{
	const World& world = GetWorld();
	if (const ParticleSystem* particles = Owner().Find<ParticleSystem>())
		for (const MaterialPtr& material : particles->SharedMaterials())
			material->SetFloat(kPropertyName, static_cast<float>(world.TimeScale() != 0 ? world.GameTime() : world.RealTime()));
}

void FollowEffect::OnLateFrame()
{
	if (_followed)
		Owner().SetPosition(_followed->Position());
}

Task TimeLineEndLoopEffect::WaitForEnd()
{
	const Ref<TimelinePlayer> player = Owner().Find<TimelinePlayer>();
	if (player)
		player->wrap = eTimelineWrap::Hold; // else its time is back at 0 before anybody sees the end
	// A timeline that has not been read yet has no duration.
	co_await Until([&] { return !player || (player->Duration() > 0 && player->Time() >= player->Duration() - 0.01f); });
	// The wait also ends when the player is destroyed; the loop effects then do not start.
	if (!player)
		co_return;
	player->Pause();
	for (const Ref<ParticleSystem>& effect : kLoopEffectArr)
		if (effect)
			effect->Play();
}
