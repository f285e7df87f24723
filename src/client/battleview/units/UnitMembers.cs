using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>Passes on the events of a unit's clips, which call two methods by name.</summary>
public sealed class UnitViewAnimationEventReceiver : Behaviour
{
    public string UnitId = null!;
    public ABaseUnitView Unit = null!;
    public Action? OnAnimationFinished, OnDeathAnimationFinished;
    public Action<ABaseUnitView, string>? OnGenericEventFired;

    public void SetUnit(ABaseUnitView unit, string unitId) => (Unit, UnitId) = (unit, unitId);

    public void Animation_Finished(string data)
    {
        if (data == "Death") OnDeathAnimationFinished?.Invoke();
        else OnAnimationFinished?.Invoke();
    }

    public void Generic_Event(string data) => OnGenericEventFired?.Invoke(Unit, data);
}

/// <summary>An additional member of a squad.</summary>
public sealed class UnitMemberReference
{
    public SceneObject RootObject = null!;
    public Animator Animator = null!;
    public UnitTimelines? Timelines;
    public UnitVisualElements? VisualElements;

    /// <summary>The range of the member's delay in seconds. It is the same at the beginning and at the end of an animation.</summary>
    public float AnimationTimeOffsetMin, AnimationTimeOffsetMax;
    public List<string> IgnoreAnimationTrigger = [];
    private HashSet<int>? _ignoreAnimationHash;
    private float? _animationOffset;

    public MeshAlphaAnimation? GetFadeEffect() => VisualElements?.FadeEffect;

    public float GetAnimationOffset() => _animationOffset ??=
        Math.Min(AnimationTimeOffsetMin, AnimationTimeOffsetMax) + Rng.Value() * Math.Abs(AnimationTimeOffsetMax - AnimationTimeOffsetMin);

    public bool IsIgnoreAnimationHash(int hash) => (_ignoreAnimationHash ??= [.. IgnoreAnimationTrigger.Select(Animator.Hash)]).Contains(hash);
}

/// <summary>The additional members of a squad, whose first member is the model itself. They do everything a little later than the unit, so that a squad doesn't move in step.</summary>
public sealed class UnitMembersReference : Behaviour
{
    private const float FadeTime = 0.5f;

    public UnitMemberReference[] PossibleMembers = [];
    private readonly HashSet<int> _fadeAlreadyHappened = [];
    private readonly Dictionary<int, Routine> _memberFadeOuts = [];

    /// <summary>The waiting calls of each member, which run in the order of their requests.</summary>
    private readonly Dictionary<int, Queue<Action>> _pendingCalls = [];

    /// <summary>The members, whose indexes are their places in this list.</summary>
    public List<UnitMemberReference> Members { get; } = [];

    /// <summary>Called once when the model is built. Members that are switched off at that time are never used.</summary>
    public void Init() => Members.AddRange(PossibleMembers.Where(member => member.RootObject is { ActiveSelf: true }));

    public void InitUnit(string unitId)
    {
        foreach (var member in Members) member.Timelines?.Init(unitId);
    }

    public UnitMemberReference? GetMember(int i) => i >= 0 && i < Members.Count ? Members[i] : null;
    public int GetMemberIndex(UnitMemberReference member) => Members.FindIndex(other => other.RootObject == member.RootObject);

    public void Pause(bool paused)
    {
        foreach (var member in Members) member.Animator.Speed = paused ? 0 : 1;
    }

    /// <param name="num">The number of members, including the model itself.</param>
    public void SetAliveMembers(int num)
    {
        for (var i = 0; i < Members.Count; i++) Members[i].RootObject.SetActive(i + 1 < num);
    }

    // Animation
    public void SetAnimatorTrigger(int triggerHash, bool addMemberOffset)
    {
        foreach (var member in Members) SetMemberAnimatorTrigger(member, addMemberOffset, triggerHash);
    }

    public void SetAnimatorTriggerForOne(int memberIndex, int triggerHash)
    {
        if (GetMember(memberIndex) is { } member) SetMemberAnimatorTrigger(member, false, triggerHash);
    }

    public void SetMemberAnimatorTrigger(UnitMemberReference member, bool applyOffset, int triggerHash)
    {
        if (!member.IsIgnoreAnimationHash(triggerHash)) Call(member, applyOffset, animator => animator.Trigger(triggerHash));
    }

    public void SetAnimatorParameter(string parameterName, int value) => Members.ForEach(member => SetMemberAnimatorParameter(member, true, parameterName, value));
    public void SetAnimatorParameter(string parameterName, float value) => Members.ForEach(member => SetMemberAnimatorParameter(member, true, parameterName, value));
    public void SetAnimatorParameter(string parameterName, bool value) => Members.ForEach(member => SetMemberAnimatorParameter(member, true, parameterName, value));

    public void SetMemberAnimatorParameter(UnitMemberReference member, bool applyOffset, string parameterName, int value) =>
        Call(member, applyOffset, animator => animator.Set(parameterName, value));
    public void SetMemberAnimatorParameter(UnitMemberReference member, bool applyOffset, string parameterName, float value) =>
        Call(member, applyOffset, animator => animator.Set(parameterName, value));
    public void SetMemberAnimatorParameter(UnitMemberReference member, bool applyOffset, string parameterName, bool value) =>
        Call(member, applyOffset, animator => animator.Set(parameterName, value));

    // Timelines
    public void PlayTimeline(UnitTimelines.Type type)
    {
        foreach (var member in Members) CallWithMemberTimeOffset(member, true, () => member.Timelines?.PlayTimeline(type));
    }

    public void StopTimeline(UnitTimelines.Type type)
    {
        foreach (var member in Members) member.Timelines?.StopTimeline(type);
    }

    public void PrewarmTimeline(UnitTimelines.Type type)
    {
        foreach (var member in Members) member.Timelines?.PrewarmTimeline(type);
    }

    public void SetTimelineBinding(UnitTimelines.Type type, string bindingName, object target)
    {
        foreach (var member in Members) member.Timelines?.SetTimelineBinding(type, bindingName, target);
    }

    public bool HasTimeline(UnitTimelines.Type type) => Members.Exists(member => member.Timelines?.HasTimeline(type) == true);

    // Fades
    public void PlayFadeIn()
    {
        for (var i = 0; i < Members.Count; i++) PlayFadeInEffectForOne(i);
    }

    /// <summary>A dead member continues to fade out.</summary>
    public void PlayFadeInEffectForOne(int memberIndex)
    {
        if (!_fadeAlreadyHappened.Contains(memberIndex) && GetMember(memberIndex) is { } member) PlayFadeInEffect(member);
    }

    public static void PlayFadeInEffect(UnitMemberReference member)
    {
        if (member.GetFadeEffect() is not { } fade) return;
        fade.SceneObject.SetActive(true);
        fade.FadeIn(FadeTime);
    }

    public void PlayFadeEffect(bool isFinalFade, int[] deathAnimationHashes, int[] removedAnimationHashes)
    {
        for (var i = 0; i < Members.Count; i++) PlayFadeOutEffectForOne(isFinalFade, i, deathAnimationHashes, removedAnimationHashes);
    }

    /// <summary>Fades a member out. The final fade waits until its death has been played, and hides it afterwards.</summary>
    public void PlayFadeOutEffectForOne(bool isFinalFade, int memberIndex, int[] deathAnimationHashes, int[] removedAnimationHashes)
    {
        if (GetMember(memberIndex) is not { } member) return;
        if (!isFinalFade) FadeOut(member, _fadeAlreadyHappened.Contains(memberIndex));
        // The model is switched off, so the death isn't visible. The member must not be there when the model is switched on again.
        else if (!ActiveAndEnabled) member.RootObject.SetActive(false);
        else _memberFadeOuts[memberIndex] = Run(FadeAfterDeath(memberIndex, member, deathAnimationHashes, removedAnimationHashes));
    }

    /// <summary>Whether the member's death was played to the end, or the member is already invisible.</summary>
    public static bool IsMemberAnimatorInDeadState(UnitMemberReference member, int[] deathAnimationHashes, int[] removedAnimationHashes) =>
        AUnitView.IsAnimatorInState(member.Animator, deathAnimationHashes, true) || AUnitView.IsAnimatorInState(member.Animator, removedAnimationHashes, false);

    /// <summary>Stops the member's fade. It can fade again later.</summary>
    public void StopFade(int memberIndex)
    {
        if (_memberFadeOuts.Remove(memberIndex, out var routine)) Stop(routine);
        _fadeAlreadyHappened.Remove(memberIndex);
    }

    public void CallWithMemberTimeOffset(UnitMemberReference member, bool applyOffset, Action action)
    {
        var offset = applyOffset ? member.GetAnimationOffset() : 0;
        if (offset <= 0 || !ActiveAndEnabled)
        {
            action();
            return;
        }
        // A new delegate is created, so that equal calls can be told apart.
        Action call = () => action();
        var index = GetMemberIndex(member);
        if (!_pendingCalls.TryGetValue(index, out var calls)) _pendingCalls[index] = calls = [];
        calls.Enqueue(call);
        Run(CallLater(calls, offset, call));
    }

    /// <summary>Runs all waiting calls, because a member would never react again otherwise.</summary>
    protected override void OnDisabled()
    {
        foreach (var (index, calls) in _pendingCalls)
        {
            while (calls.TryDequeue(out var call))
            {
                if (GetMember(index)?.RootObject != null) call();
            }
        }
    }

    private static IEnumerator CallLater(Queue<Action> calls, float offset, Action call)
    {
        yield return new WaitSeconds(offset);
        if (calls.Peek() != call) yield return new WaitForCondition(() => calls.Peek() == call);
        calls.Dequeue();
        call();
    }

    private IEnumerator FadeAfterDeath(int memberIndex, UnitMemberReference member, int[] deathAnimationHashes, int[] removedAnimationHashes)
    {
        while (!IsMemberAnimatorInDeadState(member, deathAnimationHashes, removedAnimationHashes)) yield return null;
        if (_fadeAlreadyHappened.Add(memberIndex)) FadeOut(member, true);
    }

    private static void FadeOut(UnitMemberReference member, bool isFinalFade)
    {
        if (member.GetFadeEffect() is not { } fade) return;
        fade.SceneObject.SetActive(true);
        fade.FadeOut(FadeTime, () =>
        {
            if (isFinalFade) member.RootObject.SetActive(false);
        });
    }

    private void Call(UnitMemberReference member, bool applyOffset, Action<Animator> change) => CallWithMemberTimeOffset(member, applyOffset, () =>
    {
        if (member.Animator != null) change(member.Animator);
    });
}
