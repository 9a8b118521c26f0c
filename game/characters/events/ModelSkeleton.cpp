/*
 * Gathers a model's bones, renderers and particle systems in one walk over its objects, and serves
 * lookups, showing and hiding from the lists. BindSkeleton must come before ScanSkeleton, since
 * only nodes below the bound skeleton become bones. In each late frame the bones that ignore the
 * animation's rotation are turned to their target, and the root bone's travel is handed to the
 * model's parent while root motion is on.
 */
#include "game/characters/events/ModelSkeleton.h"

#include "engine/animation/HeadLookAt.h"
#include "engine/core/Text.h"
#include "engine/render/ParticleSystem.h"
#include "game/characters/model/AttachObject.h"

// Compared with dot products, so it stands for a length of 0.00001.
static constexpr float kNoLength = 1e-10f; // squared

void ModelSkeleton::SetBoneStopLookAtTarget(Object* target) { _lookAtTarget = target; }

bool ModelSkeleton::IsStopRot() const { return !_stopRotBones.empty(); }

void ModelSkeleton::BindSkeleton(Object& skeleton)
{
	_skeleton = skeleton;
	// Cleared first, because the loop keeps a root that is already set. The earliest name in the
	// list that is found wins.
	_root = nullptr;
	for (const char* name : { "root", "Root", "Bip001" })
		if (!_root)
			_root = skeleton.FindChild(name);
	// Reset returns to this rotation, so bind while the root is in its rest pose.
	if (_root)
		_originalRootRot = _root->LocalRotation();
}

void ModelSkeleton::AddRenderer(Drawable& renderer)
{
	Object& object = renderer.Owner();
	if (auto* skinned = dynamic_cast<SkinnedRenderer*>(&renderer))
	{
		_skinnedMeshes.push_back(skinned);
		if (ContainsIgnoreCase(object.Name(), "face"))
			_face = skinned;
	}
	else if (auto* plain = dynamic_cast<MeshRenderer*>(&renderer))
		_meshes.push_back(plain);
	else
		return;
	// Reached by skinned and plain mesh renderers only; other drawables keep their settings.
	renderer.isDynamicallyOccluded = renderer.receivesShadows = renderer.usesLightProbes = false;
	if (EqualsIgnoreCase(object.Name(), "emotion_shy"))
	{
		_shyFace = object;
		object.SetActive(false);
	}
}

void ModelSkeleton::AddBone(Object& bone)
{
	std::string name = ToLower(bone.Name());
	// Collected before the duplicate check, so several bones of this name all turn.
	if (name == "bone_stop_rot")
		_stopRotBones.push_back(bone);
	// The first bone of a name wins, and later ones get neither an entry nor an index.
	if (_bones.emplace(name, bone).second)
		_boneNames.push_back(std::move(name));
}

void ModelSkeleton::ScanSkeleton()
{
	_skinnedMeshes.clear();
	_meshes.clear();
	_bones.clear();
	_stopRotBones.clear();
	_attachedParticles.clear();
	// These take indices 0 to 4, so the first bone found gets 5.
	_boneNames = { "Round_Center", "Enemy_Center", "Ally_Center", "MainTarget_Ground", "MainTarget_HitPos" };
	std::vector<Object*> ofPieces;
	const Object* piece = nullptr; // the one whose nodes come just now
	Owner().Visit([&](Object& object) {
		if (object.Find<AttachObject>() != nullptr)
			piece = &object;
		// Effects waiting here are not part of the model, and must not enter its renderer or
		// particle lists.
		if (object.Name() == "EffRoot")
			return false;
		if (Drawable* renderer = object.Find<Drawable>(); renderer != nullptr && renderer->IsEnabled())
			AddRenderer(*renderer);
		// Systems that are switched off are left out, so showing the model does not turn them on.
		if (object.Find<ParticleSystem>() != nullptr && object.IsActiveSelf())
			_attachedParticles.push_back(object);
		if (!_skeleton || !object.IsBelow(*_skeleton))
			return true;
		if (piece != nullptr && object.IsBelow(*piece))
			ofPieces.push_back(&object);
		else
			AddBone(object);
		return true;
	});
	// Last: every weapon has a node named like the one that holds it, and one in the other hand must not take its place.
	for (Object* node : ofPieces)
		AddBone(*node);
}

void ModelSkeleton::ShowRenderers(bool show) const
{
	const auto apply = [&](const Drawable* renderer) {
		if (renderer == nullptr)
			return;
		Object& object = renderer->Owner();
		const std::string name = ToLower(object.Name());
		// Emotion signs and cut-scene pieces have owners of their own, and showing the model must not make it blush.
		if (!name.starts_with("em_") && !name.ends_with("_cs") && !(show && _shyFace == &object))
			object.SetActive(show);
	};
	for (const auto& renderer : _skinnedMeshes)
		apply(renderer.Get());
	for (const auto& renderer : _meshes)
		apply(renderer.Get());
	ShowAttachedParticle(show);
}

void ModelSkeleton::ShowAttachedParticle(bool show) const
{
	for (const Ref<Object>& particles : _attachedParticles)
		if (particles)
			particles->SetActive(show);
}

Object* ModelSkeleton::GetBoneByName(std::string_view name) const
{
	const auto found = _bones.find(ToLower(name));
	return found != _bones.end() ? found->second.Get() : nullptr;
}

std::string ModelSkeleton::GetBoneName(int index) const
{
	return index >= 0 && index < std::ssize(_boneNames) ? _boneNames[index] : std::string();
}

// An unknown name gives the index of "Round_Center". Use GetBoneByName to learn whether a bone
// exists.
int ModelSkeleton::GetBoneIndex(std::string_view name) const
{
	const auto found = std::ranges::find_if(_boneNames, [&](const std::string& bone) { return EqualsIgnoreCase(bone, name); });
	return found != _boneNames.end() ? static_cast<int>(found - _boneNames.begin()) : 0;
}

// The new object answers to the old name and index until the next scan. It must not hang below the
// old bone, which is destroyed first.
void ModelSkeleton::ChangeBone(std::string_view name, Object& newBone)
{
	const auto found = _bones.find(ToLower(name));
	if (found == _bones.end())
		return;
	if (found->second)
		found->second->DestroyNow();
	found->second = newBone;
}

void ModelSkeleton::SetNeckBone()
{
	kNeckBoneTr = GetBoneByName("Bip001 Neck");
	if (!kNeckRootTr)
		kNeckRootTr = (_root ? *_root : Owner()).AddChild("NeckRoot");
}

void ModelSkeleton::SetLookAtIK(bool enable, Object* target)
{
	// A solver is added only to switch it on, and only if there is a head bone. Switching off
	// leaves a missing one missing.
	HeadLookAt* solver = Owner().FindInTree<HeadLookAt>(true);
	if (solver == nullptr && enable && GetBoneByName("Bip001 Head") != nullptr)
		solver = &Owner().Add<HeadLookAt>();
	if (solver == nullptr)
		return;
	solver->SetEnabled(enable);
	if (enable)
	{
		solver->target = target;
		solver->weight = 1;
	}
}

void ModelSkeleton::StartRootMotion()
{
	_isRootMotionOn = useRootMotion;
	// Travel is measured from 0, so the first frame passes on the root's whole offset.
	_rootOffset = Vec3(0);
}

void ModelSkeleton::EndRootMotion()
{
	_isRootMotionOn = false;
	Reset();
}

void ModelSkeleton::Reset()
{
	if (_root)
		_root->SetLocalPose(Vec3(0), _originalRootRot, Vec3(1));
	_rootOffset = Vec3(0);
}

void ModelSkeleton::OnLateFrame()
{
	for (const Ref<Object>& bone : _stopRotBones)
	{
		if (!bone || !_lookAtTarget)
			continue;
		// Dropping the height leaves a pure yaw. With the target straight above or below no
		// direction remains, and the bone is left as it is.
		const Vec3 way = (_lookAtTarget->Position() - bone->Position()) * Vec3(1, 0, 1);
		if (glm::dot(way, way) >= kNoLength)
			bone->SetForward(way);
	}

	Object* parent = Owner().Parent();
	if (!useRootMotion || !_isRootMotionOn || !_root || parent == nullptr)
		return;
	const Vec3 animated = _root->LocalPosition();
	if (glm::dot(animated, animated) < kNoLength)
		return;
	// The animation gives a position, the parent needs a step: with the root at 0.2 and then 0.5,
	// the parent moves by 0.2 and then 0.3. The exchange returns the last offset while storing the
	// new one.
	parent->SetPosition(parent->Position() + parent->Rotation() * (animated - std::exchange(_rootOffset, animated)));
	// The parent has made the move already; leaving it on the root as well would show it twice.
	_root->SetLocalPosition(Vec3(0));
}
