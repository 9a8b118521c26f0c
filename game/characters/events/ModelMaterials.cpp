/*
 * Keeps a list of the model's materials together with saved copies of their shader values, so that
 * dimming, fading and flashing can be undone. GetBones comes first: it fills the list and takes
 * the copies that the later calls read. The relative setters compute from the copies, the plain
 * ones write straight to the materials, and Restore puts the copies back. A flash is a task that
 * saves the rim anew, waits and restores; the story fade keeps blend settings of its own, apart
 * from the other copies.
 */
#include "game/characters/events/ModelMaterials.h"

#include "engine/scene/World.h"
#include "game/base/Utility.h"
#include "game/characters/model/FaceController.h"

// Saved only on request. A flash on a model dimmed to half therefore leaves the full "_BaseColor"
// in the backup.
static constexpr std::string_view kColorGroup[] = { "_BaseColor", "_HColor", "_SColor", "_SurfaceType", "_OUTLINE",
	"_OutlineColor", "_Color" };
static constexpr std::string_view kRimGroup[] = { "_RimColor", "_RimBlendLdotV", "_RimStep", "_SpecularHighlights",
	"_EnableMatCap", "_Shadow1Step", "_EnableOutline", "_EmissionColor" };
static constexpr int kTransparentQueue = 3000;

// The search minds case, so a shader named "Unlit" does not count as lit. The result is a literal
// or the argument itself, and lives no longer than the caller's text.
std::string_view PropertyNameFor(const Material& material, std::string_view property)
{
	return property == "_SurfaceType" && material.ShaderName().find("Lit") != std::string::npos ? "_Surface" : property;
}

static bool IsColor(const Material& material, std::string_view property)
{
	return material.KindOf(property) == ePropertyKind::Color;
}

// Backups hold plain numbers and colours alike as a Vec4. A property that is no colour takes x
// alone, under the name that the material's shader uses.
static void Write(Material& material, std::string_view property, const Vec4& value)
{
	if (IsColor(material, property))
		material.SetColor(property, { value.x, value.y, value.z, value.w });
	else
		material.SetFloat(PropertyNameFor(material, property), value.x);
}

static void SetIfPresent(Material& material, std::string_view property, float value)
{
	if (material.KindOf(property) == ePropertyKind::Float)
		material.SetFloat(property, value);
}

void ModelMaterials::GetBones()
{
	ScanSkeleton();
	_materials.clear();
	_faceMaterials.clear();
	_originalShaders.clear();
	for (const auto& renderer : listSkinnedMesh())
		for (const MaterialPtr& material : renderer->OwnMaterials())
		{
			// Without a backup per material, which would read the whole list again each time. One
			// pass at the end covers them all.
			AddMtrl(material, false);
			if (material != nullptr && ContainsIgnoreCase(renderer->Owner().Name(), "face"))
				_faceMaterials.push_back(material);
		}
	for (const auto& renderer : listMesh())
		for (const MaterialPtr& material : renderer->OwnMaterials())
			AddMtrl(material, false);
	BackupOriginalShaderProperties(true);
}

// With `backup` set, the values of all listed materials are taken again, not just the new one's.
// Whatever tint they wear at that moment becomes their original.
void ModelMaterials::AddMtrl(const MaterialPtr& material, bool backup)
{
	// A null or a material already listed ends here, so its first recorded shader name stays.
	if (material == nullptr || !AddUnique(_materials, material))
		return;
	_originalShaders.emplace(material, material->ShaderName());
	if (backup)
		BackupOriginalShaderProperties(true);
}

// The material must not be null. It leaves with both rim values at 1, and is dropped from the
// backups so that a later restore does not touch it.
void ModelMaterials::RemoveMtrl(const MaterialPtr& material)
{
	SetIfPresent(*material, "_RimBlendLdotV", 1);
	SetIfPresent(*material, "_RimStep", 1);
	_originalShaders.erase(material);
	for (auto& [property, backup] : _backups)
		std::erase_if(backup.values, [&](const auto& entry) { return entry.first == material; });
	std::erase(_materials, MaterialPtr(material)); // a copy: the argument may be an element of the list
}

MaterialPtr ModelMaterials::GetMaterialByName(std::string_view name) const
{
	const auto found = std::ranges::find(_materials, name, &Material::BaseName);
	return found != _materials.end() ? *found : nullptr;
}

// Backups ---------------------------------------------------------------------------------------------------------------

void ModelMaterials::BackupOriginalShaderProperties(bool backupOriginalColor)
{
	// The property becomes a key of _backups, which stores only the view. The text must outlive
	// the map, as the literals of the two groups do.
	const auto take = [&](std::string_view property) {
		Backup& backup = _backups[property];
		backup.values.clear();
		// "_Color" is saved from the face materials alone, the other properties from the whole
		// list. Materials without the property get no entry, so restoring does not write to them.
		for (const MaterialPtr& material : property == "_Color" ? _faceMaterials : _materials)
			if (const std::string_view name = PropertyNameFor(*material, property); material->Has(name))
				backup.values.emplace_back(material, material->GetVector(name));
	};
	if (backupOriginalColor)
		std::ranges::for_each(kColorGroup, take);
	std::ranges::for_each(kRimGroup, take);
}

void ModelMaterials::Restore(std::string_view property) const
{
	const auto backup = _backups.find(property);
	if (backup == _backups.end())
		return;
	// The two switches exist both as a number and as a shader keyword, and the setters below
	// change both. The highlight keyword means off, so it is set at 0; the other is set at 1.
	for (const auto& [material, value] : backup->second.values)
	{
		Write(*material, property, value);
		if (property == "_SpecularHighlights")
			material->SetKeyword("_SPECULARHIGHLIGHTS_OFF", value.x == 0);
		else if (property == "_EnableMatCap")
			material->SetKeyword("_MATCAP", value.x == 1);
	}
}

void ModelMaterials::RestoreOriginalColor()
{
	for (const auto& [property, backup] : _backups)
		Restore(property);
}

// PropertyNameFor goes by the shader in place at the time. After a shader swap, call this before
// RestoreOriginalColor, or "_SurfaceType" may be written under the other name.
void ModelMaterials::RestoreOriginalShader() const
{
	for (const auto& [material, shader] : _originalShaders)
		material->SetShader(shader);
}

// Starts from the backup, not from the present colour: 0.5 called twice still gives half the
// original alpha, and 1 brings it all back. Red, green and blue return to their saved values too,
// which wipes out a tint.
void ModelMaterials::SetOriginalAlphaRatio(float ratio) const
{
	// "_Color" is left out: our shaders multiply it with "_BaseColor", so the face would fade twice.
	for (const char* property : { "_BaseColor", "_HColor", "_SColor", "_RimColor", "_OutlineColor" })
		if (const auto backup = _backups.find(property); backup != _backups.end())
			for (const auto& [material, value] : backup->second.values)
				Write(*material, property, value * Vec4(1, 1, 1, ratio));
}

void ModelMaterials::Multiply(std::string_view property, const std::function<Vec4(const MaterialPtr&)>& factor) const
{
	const auto backup = _backups.find(property == "_RimColor" ? "_OutlineColor" : property);
	// The "_Color" backup lists face materials, so its positions do not match those of _materials.
	if (backup == _backups.end() || property == "_Color")
		return;
	const auto& values = backup->second.values;
	// The product is taken from the saved value, so calls do not add up: 0.5 followed by 0.8
	// leaves 0.8 of the original.
	for (std::size_t i = 0; i < std::min(_materials.size(), values.size()); ++i)
		if (IsColor(*_materials[i], property))
			Write(*_materials[i], property, values[i].second * factor(_materials[i]));
}

void ModelMaterials::MultiplyShaderColor(std::string_view property, float factor) const
{
	Multiply(property, [&](const MaterialPtr&) { return Vec4(Vec3(factor), 1); });
}

void ModelMaterials::MultiPlyShaderAlpha(std::string_view property, float factor) const
{
	Multiply(property, [&](const MaterialPtr&) { return Vec4(1, 1, 1, factor); });
}

// Setters ---------------------------------------------------------------------------------------------------------------

void ModelMaterials::SetShaderColor(std::string_view property, const Color& color) const
{
	for (int i = 0; i < std::ssize(_materials); ++i)
		SetShaderColor(property, color, i);
}

// An index out of range, or a property that is no colour on this material, changes nothing.
void ModelMaterials::SetShaderColor(std::string_view property, const Color& color, int index) const
{
	if (index >= 0 && index < std::ssize(_materials) && IsColor(*_materials[index], property))
		_materials[index]->SetColor(property, color);
}

Color ModelMaterials::GetShaderColor(std::string_view property, int index) const
{
	const bool has = index >= 0 && index < std::ssize(_materials) && _materials[index]->Has(property);
	return has ? _materials[index]->GetColor(property) : Color();
}

// Keeps the red, green and blue that the material has now, so a tint survives. MultiPlyShaderAlpha
// takes them from the backup instead.
void ModelMaterials::SetShaderAlpha(std::string_view property, float alpha) const
{
	for (const MaterialPtr& material : _materials)
		if (IsColor(*material, property))
			Write(*material, property, Vec4(Vec3(material->GetVector(property)), alpha));
}

void ModelMaterials::SetShaderFloat(std::string_view property, float value) const
{
	for (const MaterialPtr& material : _materials)
	{
		const std::string& name = material->Name();
		// On these face materials a value under 0.5 is written as 0, whatever the property: 0.4
		// becomes 0, while 0.5 stays.
		const bool isFaceDecal = name.find("face_x_") != std::string::npos || name.find("face_st_") != std::string::npos;
		if (material->KindOf(property) == ePropertyKind::Float)
			SetIfPresent(*material, PropertyNameFor(*material, property), isFaceDecal && value < 0.5f ? 0 : value);
	}
}

void ModelMaterials::SetOffSpecularHighlights() const
{
	for (const MaterialPtr& material : _materials)
		if (material->Has("_SpecularHighlights"))
		{
			material->SetFloat("_SpecularHighlights", 0);
			material->SetKeyword("_SPECULARHIGHLIGHTS_OFF", true);
		}
}

void ModelMaterials::SetOffMatCapEnable() const
{
	for (const MaterialPtr& material : _materials)
		if (material->Has("_EnableMatCap"))
		{
			material->SetFloat("_EnableMatCap", 0);
			material->SetKeyword("_MATCAP", false);
		}
}

// The step becomes the whole part of "_ShadowType", so 1.7 gives 1. "_Shadow1Step" belongs to the
// rim group, hence a restore brings the old step back.
void ModelMaterials::SetShadow1StepValue() const
{
	for (const MaterialPtr& material : _materials)
		if (material->Has("_ShadowType"))
			SetIfPresent(*material, "_Shadow1Step", std::trunc(material->GetFloat("_ShadowType")));
}

void ModelMaterials::SetEmission(float value) const
{
	for (const MaterialPtr& material : _materials)
		if (material->Has("_EmissionColor"))
			Write(*material, "_EmissionColor", Vec4(Vec3(value), 1));
}

// Each property written here is in one of the two backup groups, and that is why
// RestoreOriginalColor can undo it. Anything added here needs a place in a group as well.
void ModelMaterials::Dim(float ratio) const
{
	MultiplyShaderColor("_BaseColor", ratio);
	SetOffSpecularHighlights();
	SetOffMatCapEnable();
	SetShadow1StepValue();
	SetRimColor({ 0, 0, 0, 1 });
	SetEmission(0);
}

// The ramp has no backup. A flash lowers the threshold to 0.1, and its end sets the fixed value 1
// rather than an earlier one.
void ModelMaterials::SetRamp(float threshold) const
{
	for (const MaterialPtr& material : _materials)
	{
		material->SetFloat("_RampThreshold", threshold);
		material->SetFloat("_RampSmoothing", 1);
	}
}

void ModelMaterials::SetRim() const
{
	SetRamp(1);
	for (const MaterialPtr& material : _materials)
	{
		material->SetFloat("_UseRim", 1);
		material->SetFloat("_UseRimLightMask", 0);
	}
}

// Story fades -----------------------------------------------------------------------------------------------------------

void ModelMaterials::SetMaterialFadeSettings()
{
	for (const MaterialPtr& material : _materials)
	{
		// try_emplace keeps the first entry. A second call during a fade would otherwise save the
		// transparent settings as the originals.
		_fadeBackups.try_emplace(material,
			FadeSettings{ material->GetInt("_SrcBlend"), material->GetInt("_DstBlend"), material->Queue(),
				material->Tag("RenderType"), material->GetFloat("_EnableOutline") });
		material->SetFloat("_SrcBlend", static_cast<float>(eBlend::SourceAlpha));
		material->SetFloat("_DstBlend", static_cast<float>(eBlend::OneMinusSourceAlpha));
		SetIfPresent(*material, "_EnableOutline", 0);
		material->SetQueue(kTransparentQueue);
		material->SetKeyword("_SURFACE_TYPE_TRANSPARENT", true);
		material->SetKeyword("_SURFACE_TYPE_OPAQUE", false);
		material->SetTag("RenderType", "Transparent");
	}
}

void ModelMaterials::BackUpMaterialFadeSettings()
{
	// Taking the map out empties it, so a second call does nothing and the next fade saves afresh.
	for (const auto& [material, saved] : std::exchange(_fadeBackups, {}))
	{
		material->SetFloat("_SrcBlend", static_cast<float>(saved.srcBlend));
		material->SetFloat("_DstBlend", static_cast<float>(saved.dstBlend));
		material->SetQueue(saved.renderQueue);
		material->SetTag("RenderType", saved.renderTypeTag);
		SetIfPresent(*material, "_EnableOutline", saved.outline);
		// Materials that were in the transparent queue before the fade, 3000 or above, keep their
		// keyword.
		if (saved.renderQueue < kTransparentQueue)
			material->SetKeyword("_SURFACE_TYPE_TRANSPARENT", false);
	}
}

// Hit flash -------------------------------------------------------------------------------------------------------------

void ModelMaterials::SetFlash(const Color& color, float min, float max, float duration, std::function<void()> ended)
{
	// The old flash has to be undone before the backup below, or its rim colour would be saved as
	// the original.
	if (_flash.IsRunning())
	{
		_flash.Stop();
		SetOriginalShaderColor();
	}
	// Taken anew so that the flash returns to the rim of this moment, not to that of the last
	// scan.
	BackupOriginalShaderProperties(false);
	SetRimColor(color);
	SetShaderFloat("_RimBlendLdotV", min);
	SetShaderFloat("_RimStep", max);
	SetRamp(0.1f);
	if (FaceController* face = Owner().Find<FaceController>())
		face->Wince();
	_flash = StartTask(Flash(duration, std::move(ended)));
}

Task ModelMaterials::Flash(float duration, std::function<void()> ended)
{
	// Time advances by the animation speed: at speed 2 a flash of 0.4 seconds lasts 0.2, and at
	// speed 0 it stands still. A duration of 0 skips the waiting.
	for (float elapsed = 0; elapsed < duration; elapsed += World::kFixedStep * aniSpeed())
		co_await FixedStep();
	// The look is restored before the callback, which may therefore start another flash without
	// saving this one's colours.
	SetOriginalShaderColor();
	if (ended)
		ended();
}

// Restores just what a flash changes. A dimmed base colour stays dimmed.
void ModelMaterials::SetOriginalShaderColor() const
{
	for (const char* property : { "_RimColor", "_RimBlendLdotV", "_RimStep" })
		Restore(property);
	SetRamp(1);
}

void ModelMaterials::OnDeactivated()
{
	// A flash left standing would become the next one's backup, and stay for good.
	if (_flash.IsRunning())
		SetOriginalShaderColor();
	_flash.Stop();
}
