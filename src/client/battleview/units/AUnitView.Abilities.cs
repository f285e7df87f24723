/*
 * Keeps one list of the unit's active and triggered abilities, hands later changes to the matching
 * entry, and starts the animations that go with them. An ability must be added before its usage,
 * cooldown or block can change, because updates for one that isn't in the list are dropped. The
 * methods that start an attack or ability check first whether the unit is dying, then start the
 * animation, and set the state StartingAttack last. Named parts and ability visuals are reached
 * through PooledView, so without a model lookups give null and additions do nothing.
 */
using Engine;
using KalnBattle;

namespace KalnClient;

// Abilities, the start of their animations, and the named parts of the model
public abstract partial class AUnitView
{
    public List<IUnitAbility> Abilities { get; private set; } = [];

    /// <summary>
    /// Null means that the normal attack keeps its own animation.
    /// </summary>
    private AbilityAnimationType? _overrideNormalAttackAnimation;
    private bool _useSpecialWeapon;

    /// <summary>
    /// Adds the ability or, if its type is already in the list, only updates its state. A repeated
    /// call therefore keeps the first entry with its targeting options, configuration and ammo
    /// cost, and ignores the new ammoCost.
    /// </summary>
    public void AddActiveAbility(ActiveAbilityType abilityType, KalnBattle.AbilityState abilityState, int? ammoCost = null)
    {
        if (abilityType == ActiveAbilityType.None || !StaticBattleRules.ActiveAbility.IsPlayerUsable(abilityType)) return;
        // ActiveAbility can't be null here, because GetAbility found the entry by the type inside
        // it.
        if (GetAbility(abilityType) is { } known) known.ActiveAbility!.UpdateAbilityState(abilityState);
        else
            Abilities.Add(new UnitAbility(
                abilityType, _visualBattleQuery.GetAbilityTargetingOptions(abilityType), abilityState, _visualBattleQuery.GetAbilityConfig(abilityType), 0, ammoCost));
    }

    /// <summary>
    /// The four updates below go through GetUsable, so they do nothing for a type that players
    /// can't use or that the unit doesn't have.
    /// </summary>
    public void UpdateActiveAbilityUsed(ActiveAbilityType abilityType, bool canStillBeUsed) => GetUsable(abilityType)?.UpdateUsage(canStillBeUsed);
    public void UpdateActiveAbilityCooldownTurns(ActiveAbilityType abilityType, int turns) => GetUsable(abilityType)?.UpdateCooldown(turns);
    public void UpdateActiveAbilityDisabled(ActiveAbilityType abilityType, bool isDisabled) => GetUsable(abilityType)?.UpdateDisabled(isDisabled);
    public void UpdateActiveAbilityHasEnoughAmmo(ActiveAbilityType abilityType, bool enough) => GetUsable(abilityType)?.UpdateHasEnoughAmmo(enough);
    /// <summary>
    /// Blocking acts on the list entry itself and doesn't ask whether players can use the type.
    /// </summary>
    public void BlockAbility(ActiveAbilityType abilityType, EffectType blockingReason) => GetAbility(abilityType)?.Block(blockingReason);
    public void UnblockAbility(ActiveAbilityType abilityType) => GetAbility(abilityType)?.Unblock();

    /// <summary>
    /// Works like AddActiveAbility: config and the loot rewards of the unit model are read only
    /// when the entry is new, and later calls change the state alone.
    /// </summary>
    public void UpdatePassiveAbility(TriggeredAbilityType triggeredAbilityType, KalnBattle.AbilityState abilityState, AbilityConfiguration config)
    {
        if (triggeredAbilityType == TriggeredAbilityType.None || !StaticBattleRules.TriggeredAbility.IsPlayerUsable(triggeredAbilityType)) return;
        if (GetAbility(triggeredAbilityType) is { } known) known.TriggeredAbility!.UpdateAbilityState(abilityState);
        else Abilities.Add(new UnitAbility(triggeredAbilityType, abilityState, config, _unitModel?.GetLootRewards()));
    }

    /// <summary>
    /// The index is the number of the enum value, not a position in the list. Entries of the other
    /// kind give null, which equals no number, so an active ability with the same number stays.
    /// </summary>
    public void RemoveTriggeredAbility(int triggeredAbilityIndex) => Abilities.RemoveAll(ability => (int?)ability.TriggeredAbility?.Type == triggeredAbilityIndex);
    public void RemoveActiveAbility(int activeAbilityIndex) => Abilities.RemoveAll(ability => (int?)ability.ActiveAbility?.Type == activeAbilityIndex);

    /// <summary>
    /// Puts one level on the active abilities except the regular attack, or takes the override away
    /// when level is Removed. Triggered abilities are passed over.
    /// </summary>
    public void OverrideAllActiveAbilityLevel(int level)
    {
        foreach (var ability in Abilities)
        {
            if (ability.ActiveAbility is not { } active || ability.IsRegularAttack) continue;
            // Only the level is replaced. The multiplier is carried over from the current state,
            // or the override would lose it.
            if (level == Removed) active.RemoveOverrideState();
            else active.SetOverrideState(new(level, active.AbilityState.VariableMultiplierPercentage));
        }
    }

    /// <summary>
    /// None is refused before the search, so it gives null whatever the list holds.
    /// </summary>
    public IUnitAbility? GetAbility(ActiveAbilityType activeAbilityType) =>
        activeAbilityType == ActiveAbilityType.None ? null : Abilities.Find(ability => ability.ActiveAbility?.Type == activeAbilityType);
    public IUnitAbility? GetAbility(TriggeredAbilityType triggeredAbilityType) => Abilities.Find(ability => ability.TriggeredAbility?.Type == triggeredAbilityType);
    /// <summary>
    /// The active type is tried first. If it is set but not in the list, the result is null and the
    /// triggered type isn't tried.
    /// </summary>
    public IUnitAbility? GetAbility(AbilityType abilityType) =>
        abilityType.ActiveAbility is { } active ? GetAbility(active) : abilityType.TriggeredAbility is { } triggered ? GetAbility(triggered) : null;
    /// <summary>
    /// FindAll builds a new list, so callers may change the result without changing Abilities.
    /// </summary>
    public List<IUnitAbility> StillUsableActiveAbilities() => Abilities.FindAll(ability => ability.IsActiveAbility && ability.CanStillBeUsed);

    // The visuals that belong to the model; null for most units
    private SupportedAbilityVisuals? AbilityVisuals => PooledView?.AbilityVisuals;
    public AbilityVisualsBase? CreateAttackAbilityForPassive() => AbilityVisuals?.CreatePassiveAttackInstance();
    public AbilityVisualsBase? GetAttackAbilityForPassive() => AbilityVisuals?.GetAttackInstanceForPassiveAbility();
    public AActiveAbilityVisualsBase? GetActiveAbility(ActiveAbilityType abilityType) => AbilityVisuals?.GetActiveAbilityInstance(abilityType);
    public APassiveAbilityVisualsBase? GetPassiveAbility(TriggeredAbilityType abilityType) => AbilityVisuals?.GetPassiveAbilityInstance(abilityType, this);
    public ATriggeredEffectVisualsBase? GetEffect(EffectType effectType) => AbilityVisuals?.GetEffectInstance(effectType);
    public void AddEffectInstance(ATriggeredEffectVisualsBase effectVisuals) => AbilityVisuals?.AddEffectInstance(effectVisuals);

    // Animations, which a dying unit doesn't start
    public new void StartAttack(bool startTimeline, bool isImpostor = false)
    {
        // This method hides the one of the base class instead of overriding it. A call through a
        // variable of the base type would skip this check and the change of state.
        if (IsDyingOrDead) return;
        // The timeline plays only if the caller wants it and the unit doesn't prevent it; the
        // attack itself starts either way.
        base.StartAttack(startTimeline && !PreventAttackTimeline, isImpostor);
        SetState(UnitState.StartingAttack);
    }

    public new void StartPassiveAbility(bool startTimeline)
    {
        if (IsDyingOrDead) return;
        base.StartPassiveAbility(startTimeline);
        SetState(UnitState.StartingAttack);
    }

    public new void StartAbility(bool startTimeline, bool isImpostor = false, int? range = null, int? abilityId = null)
    {
        if (IsDyingOrDead) return;
        base.StartAbility(startTimeline, isImpostor, range, abilityId);
        SetState(UnitState.StartingAttack);
    }

    /// <summary>
    /// Unlike the other ways to start an ability, this one can also run on a dying unit, if
    /// allowDying is set.
    /// </summary>
    public void StartAbility(AbilityAnimationType abilityAnimationType, UnitTimelines.Type? timeline = null, bool allowDying = false)
    {
        if (!allowDying && IsDyingOrDead) return;
        StartAbilityAnimationWithTimeline(abilityAnimationType, timeline);
        SetState(UnitState.StartingAttack);
    }

    /// <summary>
    /// Plays the timeline for a new unit. A spawning unit without a Spawn timeline falls back to
    /// Added, and with neither nothing plays, but onFinished is still registered or called.
    /// </summary>
    public void PlayAddTimeline(bool isSpawning, bool waitForIdle, Action<AUnitView>? onFinished)
    {
        if (isSpawning && HasTimeline(UnitTimelines.Type.Spawn)) PlayTimeline(UnitTimelines.Type.Spawn);
        else if (HasTimeline(UnitTimelines.Type.Added)) PlayTimeline(UnitTimelines.Type.Added);
        if (waitForIdle) RegisterOnFinishSpawning(onFinished);
        else onFinished?.Invoke(this);
        // Comes after the registration, so that a waiting callback is already known when the
        // animation state is checked.
        CheckAnimationStateUpdate();
    }

    public void OverrideNormalAttackAnimation(AbilityAnimationType animationType) => _overrideNormalAttackAnimation = animationType;
    public void ResetNormalAttackAnimation() => _overrideNormalAttackAnimation = null;
    public AbilityAnimationType? GetOverrideNormalAttackAnimation() => _overrideNormalAttackAnimation;
    public void UseUseSpecialWeapon(bool forceUseSpecialWeapon) => _useSpecialWeapon = forceUseSpecialWeapon;
    public bool GetForceUseSpecialWeapon() => _useSpecialWeapon;

    /// <summary>
    /// Gives the first element with this id, while RemoveVisualElement takes out the last. If "a"
    /// was added twice, the lookup finds the older one, and a removal drops the newer one.
    /// </summary>
    public SceneObject? GetVisualElement(string visualElementId) => PooledView?.VisualElements?.SubObjects.Find(pair => pair.Id == visualElementId)?.SceneObject;
    public void AddVisualElement(string visualElementId, SceneObject? visualElement) =>
        PooledView?.VisualElements?.SubObjects.Add(new() { Id = visualElementId, SceneObject = visualElement });

    public void RemoveVisualElement(string visualElementId)
    {
        // FindLastIndex gives -1 when nothing matches, and the pattern lets only 0 and above
        // through to RemoveAt.
        if (PooledView?.VisualElements?.SubObjects is { } all && all.FindLastIndex(pair => pair.Id == visualElementId) is >= 0 and var last) all.RemoveAt(last);
    }

    /// <summary>
    /// Gives null both for types that players can't use and for abilities that the unit lacks, so
    /// callers need only one null check.
    /// </summary>
    private ActiveAbility? GetUsable(ActiveAbilityType abilityType) =>
        StaticBattleRules.ActiveAbility.IsPlayerUsable(abilityType) ? GetAbility(abilityType)?.ActiveAbility : null;
}
