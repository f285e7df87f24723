#nullable disable annotations
using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>A unit's model with all that belongs to it, between "Container" (its place) and the model itself.</summary>
public sealed class KalnPooledUnitView : IDisposable
{
    public SceneObject template, container, unitContainer, unitObject, unitVisibleObject;
    public Animator animator;
    public List<Animator> otherAnimators = [];
    public UnitTimelines Timelines;
    public UnitVisualElements VisualElements;
    public UnitMembersReference UnitMembers;
    public UnitViewAnimationEventReceiver EventReceiver;
    public EffectsToParentRedirector EffectsRedirector;
    public UnitViewPivotPoints PivotPoints;
    public Transform RootBone;
    public List<Transform> RootBones = [];
    public SupportedAbilityVisuals AbilityVisuals;
    public NullableRef<KalnUnitHud> unitStatus = NullableRef<KalnUnitHud>.Null;
    public UnitSelectionVisualization SelectionVisualization;
    public UnitWingsView Wings;

    public Transform Transform => unitContainer.Transform;
    public Transform ContainerTransform => container.Transform;
    public Transform ObjectTransform => unitObject.Transform;
    public List<SkinnedMeshRenderer> SkinnedMeshRenderers { get; } = [];

    public void Show() { }
    public void Reset() { }

    /// <summary>True when the names are not known.</summary>
    public bool HasAnimatorParameter(string name) => true;
    public void InjectStaticTimelineBindings(SceneObject gameCamera) { }
    public void SetRandomAnimationTime() { }
    public void ChangeOutline(float outlineMultiplier) { }
    public void ShowAsActive(bool isActive) { }
    public MeshAlphaAnimation GetFadeEffect() => VisualElements?.FadeEffect;
    public void LookAt(IBoardElementView other) { }
    public void LookAwayFrom(IBoardElementView other) { }
    public void LookAt(Vector3 position) { }
    public void SetRotation(float degrees) { }
    public void Dispose() { }
}

public sealed class KalnUnitViewPool
{
    public KalnPooledUnitView Get(SceneObject template, float unitHudYOffset, string unitId) => null;
    public void Release(KalnPooledUnitView view, bool removeFromList = true) { }
    public void Destroy() { }
}

/// <summary>Passes on what the clips of a unit report.</summary>
public sealed class UnitViewAnimationEventReceiver : Behaviour
{
    public string UnitId;
    public ABaseUnitView Unit;
    public Action OnAnimationFinished, OnDeathAnimationFinished;
    public Action<ABaseUnitView, string> OnGenericEventFired;

    public void SetUnit(ABaseUnitView unit, string unitId) => (Unit, UnitId) = (unit, unitId);
}

/// <summary>The further members of a squad; the model itself is the first.</summary>
public sealed class UnitMembersReference : Behaviour
{
    public UnitMemberReference[] PossibleMembers = [];
    public List<UnitMemberReference> Members { get; } = [];

    public UnitMemberReference GetMember(int i) => i >= 0 && i < Members.Count ? Members[i] : null;
    public void Pause(bool paused) { }
    public void SetAliveMembers(int num) { }
    public void PlayFadeIn() { }
    public void PlayFadeInEffectForOne(int memberIndex) { }
    public void PlayFadeEffect(bool isFinalFade, int[] deathAnimationHashes, int[] removedAnimationHashes) { }
    public void PlayFadeOutEffectForOne(bool isFinalFade, int memberIndex, int[] deathAnimationHashes, int[] removedAnimationHashes) { }
    public void StopFade(int memberIndex) { }
    public void SetAnimatorTrigger(int triggerHash, bool addMemberOffset) { }
    public void SetAnimatorTriggerForOne(int memberIndex, int triggerHash) { }
    public void SetMemberAnimatorParameter(UnitMemberReference member, bool applyOffset, string parameterName, bool value) { }
    public void SetAnimatorParameter(string parameterName, int value) { }
    public void SetAnimatorParameter(string parameterName, float value) { }
    public void SetAnimatorParameter(string parameterName, bool value) { }
    public void PlayTimeline(UnitTimelines.Type type) { }
    public void StopTimeline(UnitTimelines.Type type) { }
    public void PrewarmTimeline(UnitTimelines.Type type) { }
    public void SetTimelineBinding(UnitTimelines.Type type, string bindingName, object binding) { }
    public bool HasTimeline(UnitTimelines.Type type) => false;
    public int GetMemberIndex(UnitMemberReference member) => Members.FindIndex(other => other.RootObject == member.RootObject);
}

public sealed class UnitMemberReference
{
    public SceneObject RootObject;
    public Animator Animator;
    public UnitTimelines Timelines;
    public UnitVisualElements VisualElements;

    /// <summary>The range, in seconds, of the delay that is drawn once for the member.</summary>
    public float AnimationTimeOffsetMin, AnimationTimeOffsetMax;
    public List<string> IgnoreAnimationTrigger = [];

    public MeshAlphaAnimation GetFadeEffect() => VisualElements?.FadeEffect;
}
