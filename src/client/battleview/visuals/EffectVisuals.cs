using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>Visuals of an effect that show its additional hits.</summary>
public interface IAdditionalHitsEffectVisuals
{
    void ExecuteAdditionalHits(Action onFinished, GroupMessage group);
    void StopAdditionalAttack();
}

/// <summary>The visuals of an effect for as long as it lasts. Each effect on a unit or tile has its own. Methods with a callback call it once, when the routine of the same name has ended.</summary>
public abstract class ATriggeredEffectVisualsBase : AbilityVisualsActions
{
    /// <summary>The type of the effect. Templates with the value "None" can be used for any effect.</summary>
    public EffectType EffectType = EffectType.None;

    /// <summary>
    /// The object that appears over a unit with the effect, as the content defines it. It is empty for a mere light, and null if the start of the effect isn't shown or has the unit's own colours.
    /// </summary>
    protected (string Thing, Element Element)? SeenAs => Looks.Of(EffectType).Seen;

    protected IFlyoutManager FlyoutManager = null!;
    protected TileView? TargetTile;
    protected UnitView TargetUnit = null!;
    protected AUnitView? TargetActor;
    private Behaviour _routineStarter = null!;

    /// <summary>The latest step of the effect.</summary>
    public StepMessage Step { get; private set; } = null!;

    /// <summary>Whether there is another effect of this type on the unit. The visuals stay until the last one has ended.</summary>
    protected bool HasAnotherEffect =>
        TargetActor?.Effects.Values.Any(effect => effect.Type == EffectType) ?? TargetTile?.Effects.Values.Any(effect => effect.Type == EffectType) ?? false;

    protected virtual IEnumerator ReceiveEffectInternal() { yield break; }
    protected virtual IEnumerator LoseEffectInternal() { yield break; }
    protected virtual IEnumerator ActivateEffectInternal() { yield break; }
    protected virtual IEnumerator DeactivateEffectInternal() { yield break; }
    protected virtual IEnumerator UpdateEffectInternal() { yield break; }
    protected virtual IEnumerator UpdateEffectLevelInternal() { yield break; }
    protected virtual void OnTargetsSet() { }

    public virtual void Init(
        IKalnGameViews views, IVisualBattleQuery query, Effects effects, IFlyoutManager flyoutManager, Behaviour routineStarter, EntityId targetEntity,
        IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory, IStateMachineActions stateMachineActions)
    {
        Init(views, query, effects, stepHandlerFactory, groupHandlerFactory, stateMachineActions);
        (FlyoutManager, _routineStarter) = (flyoutManager, routineStarter);
        if (this is IVisualsSelectUnitResponder responder) effects.AddSelectionResponder(responder);
        UpdateTarget(targetEntity);
        if (DefaultUnit != null) SubscribeToAnimationEvents(DefaultUnit, DefaultUnit.UnitId);
    }

    /// <summary>Updates the target, whose view may have changed.</summary>
    public void UpdateTarget(EntityId targetEntity)
    {
        var (tile, unit, actor) = (Utils.Board.Tiles.Get(targetEntity), Utils.Board.Units.Get(targetEntity), Utils.Board.Units.GetActor(targetEntity));
        if (tile == TargetTile && unit == TargetUnit && actor == TargetActor) return;
        (TargetTile, TargetUnit, TargetActor, DefaultUnit) = (tile, unit!, actor, unit);
        OnTargetsSet();
    }

    public void ReceiveEffect(StepMessage step, Action<StepMessage> onFinished) => Play(step, ReceiveEffectInternal, onFinished);
    public void LoseEffect(StepMessage step, Action<StepMessage> onFinished) => Play(step, LoseEffectInternal, onFinished);
    public void ActivateEffect(StepMessage step, Action<StepMessage> onFinished) => Play(step, ActivateEffectInternal, onFinished);
    public void DeactivateEffect(StepMessage step, Action<StepMessage> onFinished) => Play(step, DeactivateEffectInternal, onFinished);
    public void UpdateEffect(StepMessage step, Action<StepMessage> onFinished) => Play(step, UpdateEffectInternal, onFinished);
    public void UpdateEffectLevel(StepMessage step, Action<StepMessage> onFinished) => Play(step, UpdateEffectLevelInternal, onFinished);

    /// <summary>Runs the routine on an object of the battle, so that it ends even if these visuals are destroyed with their unit.</summary>
    private void Play(StepMessage step, Func<IEnumerator> routine, Action<StepMessage> onFinished)
    {
        Step = step;
        _routineStarter.Run(ExecuteCoroutine(routine, onFinished));
    }

    /// <param name="onFinished">Gets the step with which the routine was started, even if the routine fails.</param>
    protected IEnumerator ExecuteCoroutine(Func<IEnumerator> routine, Action<StepMessage>? onFinished)
    {
        var step = Step;
        return new StoppableCoroutine(routine(), Views.HandleException, () => onFinished?.Invoke(step));
    }

    /// <summary>Whether the player's own side has caused the effect, at the moment when it appears.</summary>
    protected bool IsOfOwnSide => Step.Tags.ContainsKey(TagKey.Effect_SourceId) && Query.PlayerIdOfHumanOnThisDevice() == Query.GetCurrentPlayerEntityId();

    /// <summary>Hides the warning sign of a mark while a unit stands on it. The band around the tile is enough there, and a hero in danger has the sign at his bars.</summary>
    protected void LeaveSignToUnit(SceneObject? mark, TileView tile)
    {
        foreach (var sign in mark?.GetInChildren<FacingPlayer>() ?? []) sign.IsCovered = () => tile.GetUnit(Views) != null;
    }

    protected void FadeInEffect(SceneObject? effect) => Utils.Effects.Fade.FadeIn(effect);
    protected void FadeAndDestroyEffect(SceneObject? effect) => Utils.Effects.Fade.FadeOutAndDestroy(effect);
}

/// <summary>The visuals of effects on units.</summary>
public abstract class AUnitEffectVisualsBase : ATriggeredEffectVisualsBase, IAdditionalHitsEffectVisuals
{
    /// <summary>Plays the additional hits of the effect. Those that are left out are played afterwards.</summary>
    protected virtual IEnumerator ExecuteAdditionalHitsInternal(GroupMessage groupMessage) { yield return null; }

    public void ExecuteAdditionalHits(Action onFinished, GroupMessage group)
    {
        var isDone = false;
        StartMainStoppableCoroutine(ExecuteAdditionalHitsVisuals(group), () =>
        {
            if (isDone) return;
            isDone = true;
            onFinished?.Invoke();
        });
    }

    public void StopAdditionalAttack() => StopMainStoppableCoroutine();

    public override void Stop()
    {
        base.Stop();
        StopMainStoppableCoroutine();
    }

    private IEnumerator ExecuteAdditionalHitsVisuals(GroupMessage group)
    {
        var isDone = false;
        StartMainStoppableCoroutine(ExecuteAdditionalHitsInternal(group), () => isDone = true);
        while (!isDone) yield return null;
        yield return Utils.Flow.Execute.ExecuteAndWaitForAddUnitMessagesFromPassiveAbilities(group.Parent);
    }
}

/// <summary>Shows an object on the unit for as long as it has the effect.</summary>
public class DefaultUnitEffectVisuals : AUnitEffectVisualsBase
{
    public SceneObject Effect = null!;
    public SoundEvent Sound = null!;
    public bool UsePivot;
    public UnitViewPivotPoint Pivot;

    /// <summary>The name of the child object that carries the effect; empty for a pivot point.</summary>
    public string CustomPivotGameObjectName = "";
    public bool FollowUnitRotation;
    protected SceneObject? _effectInstance;

    protected virtual IEnumerator OnEffectLevelIncreased() { yield break; }
    protected virtual IEnumerator OnEffectLevelDecreased() { yield break; }

    protected override IEnumerator ReceiveEffectInternal()
    {
        ShowEffect(fadeIn: true);
        yield break;
    }

    protected override IEnumerator LoseEffectInternal()
    {
        if (TargetActor != null && !HasAnotherEffect) FadeAndDestroyEffect(_effectInstance);
        yield break;
    }

    protected override IEnumerator UpdateEffectLevelInternal()
    {
        if (TargetActor == null || !Step.Tags.TryGetValue(TagKey.Effect_CurrentLevel, out var current)
            || !Step.Tags.TryGetValue(TagKey.Effect_PreviousLevel, out var previous)) yield break;
        if (current < previous) yield return OnEffectLevelDecreased();
        else if (current > previous) yield return OnEffectLevelIncreased();
    }

    protected void ShowEffect(bool fadeIn)
    {
        if (TargetActor!.IsNullOrDisposed() || Effect == null) return;
        FadeAndDestroyEffect(_effectInstance);
        _effectInstance = UsePivot ? InstantiateEffect(TargetActor!, Pivot) : InstantiateEffect(TargetActor!);
        if (fadeIn) FadeInEffect(_effectInstance);
        Utils.Effects.Sound.PlaySfx(Sound);
    }

    protected SceneObject InstantiateEffect(AUnitView unit)
    {
        var effect = Utils.Effects.Instantiate.InstantiateEffectAt(Effect, unit.Transform);
        effect!.Transform.SetParent(unit.ContainerTransform);
        return effect;
    }

    protected SceneObject InstantiateEffect(AUnitView unit, UnitViewPivotPoint pivot)
    {
        var effect = Utils.Effects.Instantiate.InstantiateEffectAt(Effect, unit, pivot);
        effect!.Transform.SetParent(FollowUnitRotation ? unit.Transform : unit.ContainerTransform);
        if (FollowUnitRotation) effect.Transform.LocalRotation = Quaternion.Identity;
        if (UsePivot && !string.IsNullOrEmpty(CustomPivotGameObjectName)
            && Array.Find(unit.ContainerTransform.SceneObject.GetInChildren<Transform>(inactive: true), part => part.SceneObject.Name == CustomPivotGameObjectName) is { } own)
            effect.Transform.SetParent(own);
        return effect;
    }
}

/// <summary>The visuals for effects without their own. They show only additional hits.</summary>
public class DefaultTriggeredEffectVisuals : AUnitEffectVisualsBase
{
    protected override IEnumerator ExecuteAdditionalHitsInternal(GroupMessage groupMessage) => HitWhenIdle(groupMessage);

    private IEnumerator HitWhenIdle(GroupMessage group)
    {
        if (group.GetGroupMessages(GroupType.Damage) is not { Count: > 0 } damage) yield break;
        yield return Utils.Flow.Wait.WaitForIdle(TargetUnit);
        yield return Utils.Flow.Wait.WaitForSeconds(0.1f);
        this.ShowAt(Utils.Board.Tiles.Get(damage[0]), "slash", Element.Steel, 0.8f);
        Utils.Flow.Execute.ExecuteMessagesInSequence(damage);
    }
}

/// <summary>Shows an object on the tile for as long as it has the effect.</summary>
public class DefaultTileEffectVisuals : ATriggeredEffectVisualsBase
{
    public SceneObject Effect = null!;
    public SoundEvent Sound = null!;
    protected SceneObject? _effectInstance;

    protected override IEnumerator ReceiveEffectInternal()
    {
        if (TargetTile == null || Effect == null) yield break;
        FadeAndDestroyEffect(_effectInstance);
        _effectInstance = InstantiateEffect(TargetTile);
        FadeInEffect(_effectInstance);
        Utils.Effects.Sound.PlaySfx(Sound);
    }

    protected override IEnumerator LoseEffectInternal()
    {
        if (TargetTile != null && !HasAnotherEffect) FadeAndDestroyEffect(_effectInstance);
        yield break;
    }

    protected virtual SceneObject? InstantiateEffect(TileView tile) => Place(AbilityArt.IsThreat(EffectType) && IsOfOwnSide ? AbilityArt.OwnStrike : Effect, tile);

    protected SceneObject Place(SceneObject template, TileView tile)
    {
        var effect = Utils.Effects.Instantiate.InstantiateEffectOn(template, tile);
        effect?.Transform.SetParent(tile.Transform);
        LeaveSignToUnit(effect, tile);
        return effect!;
    }
}

/// <summary>The visuals of effects on tiles that act on units.</summary>
public abstract class ATileEffectVisualBase : ATriggeredEffectVisualsBase
{
    protected const string SFX_TILE_EFFECT_CREATED = "SFX_Created", SFX_TILE_EFFECT_UNIT_ENTER = "SFX_Enter", SFX_TILE_EFFECT_UNIT_EXIT = "SFX_Exit",
        SFX_TILE_EFFECT_REMOVED = "SFX_Removed";

    /// <summary>The sounds of the tile at these moments, each of which can be missing.</summary>
    public AbilitySoundConfig? SoundEffects;
    private const float BridgeStep = 60;
    private UnitView? _affectedUnit;
    private EntityId _affectedUnitId;
    private bool _isAffecting, _isDestroyed;
    private AFadeObject? _overlayFade;

    protected abstract IEnumerator ActivateTileEffectInternal();
    protected abstract IEnumerator DeactivateTileEffectInternal();
    protected abstract void StartAffectingUnitInternal(TileView tileTarget, UnitView unitTarget);
    protected abstract void StopAffectingUnitInternal(TileView? tileTarget, UnitView unitTarget);
    public bool IsDestroyed() => _isDestroyed;

    protected override IEnumerator ReceiveEffectInternal()
    {
        TryPlaySoundEffect(SFX_TILE_EFFECT_CREATED);
        yield return ActivateTileEffectInternal();
    }

    protected override IEnumerator LoseEffectInternal()
    {
        TryPlaySoundEffect(SFX_TILE_EFFECT_REMOVED);
        yield return DeactivateTileEffectInternal();
    }

    protected override void OnFrame()
    {
        if (TargetTile == null) return;
        var unitId = TargetTile.GetUnitId();
        if (unitId != _affectedUnitId && _isAffecting) StopAffectingUnit();
        if (!_isAffecting && TargetTile.HasUnitId()) StartAffectingUnit();
        _affectedUnitId = unitId;
    }

    protected override void OnDestroyed() => _isDestroyed = true;

    protected void StartAffectingUnit()
    {
        if (TargetTile == null) return;
        _affectedUnit = TargetTile.GetUnit(Views);
        _isAffecting = true;
        TryPlaySoundEffect(SFX_TILE_EFFECT_UNIT_ENTER);
        if (_affectedUnit != null) StartAffectingUnitInternal(TargetTile, _affectedUnit);
    }

    protected void StopAffectingUnit()
    {
        TryPlaySoundEffect(SFX_TILE_EFFECT_UNIT_EXIT);
        if (_affectedUnit != null) StopAffectingUnitInternal(TargetTile, _affectedUnit);
        (_affectedUnit, _isAffecting) = (null, false);
    }

    protected void TryPlaySoundEffect(string name) => SoundEffects?.PlaySoundEvent(name);

    protected SceneObject? InstantiateTileOverlay(SceneObject overlayTemplate)
    {
        var overlay = Utils.Effects.Instantiate.ShowTileOverlay(TargetTile, overlayTemplate);
        if (overlay != null && TargetTile!.BridgeRotation != 0) overlay.Transform.Rotate(new(0, TargetTile.BridgeRotation * BridgeStep, 0));
        return overlay;
    }

    protected void FadeInOverlay(SceneObject? overlay)
    {
        if (overlay == null) return;
        _overlayFade = overlay.Get<AFadeObject>() ?? overlay.Add<FadeObjectFadeOverTime>();
        _overlayFade.FadeIn();
    }

    /// <summary>Fades the overlay out. There is no callback if it was never faded in.</summary>
    protected void FadeOutOverlay(Action onFinishedFadeout) => _overlayFade?.FadeOut(onFinishedFadeout);
}
