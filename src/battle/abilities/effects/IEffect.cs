using KalnCore;

namespace KalnBattle;

/// <summary>The behaviour of one type of effect. One object serves all effects of its type in a battle. Each effect has its own entity, which is the parameter named effect here.</summary>
public interface IEffect : ITriggerable
{
    void Init(
        EffectType effectType, DSLFactory dsl, IBattleQuery query, IMatchState state, AbilityConfiguration config, IOperationProcessor operationProcessor,
        IStreamDispatcher events, IEffectsQuery effectsQuery, IKalnLogger logger);

    /// <summary>Whether refreshes may activate and deactivate the effect.</summary>
    bool HasAutomaticActivation { get; }

    bool KeepOnRevive { get; }
    bool KeepOnChangeOwner { get; }
    KillUnitStep RemoveOnDeathStep { get; }

    /// <summary>Whether adding the effect again creates a new one instead of updating the existing one.</summary>
    bool AlwaysCreateOneEntityPerEffect { get; }

    /// <summary>The ability or effect whose configuration this effect uses.</summary>
    AbilityOrEffect? SourceAbility { get; }

    /// <summary>The trait whose configuration this effect uses.</summary>
    UnitTrait? SourceTrait { get; }

    AbilityAttackType AbilityAttackType { get; }
    int Priority { get; }

    bool ShouldBeActive(AbilityEntities entities, IEntity effect);
    bool ShouldRefreshForTrigger(RefreshEffectTrigger trigger);

    /// <summary>The targets of the effect, in a pooled list that the caller disposes.</summary>
    DisposableList<IEntity> GetTargets(AbilityEntities entities, IEntity effect);

    void Apply(IEntity owner, IEntity target, IEntity effect);
    void Revert(IEntity owner, IEntity target, IEntity effect);

    /// <summary>Called when the same effect is added again.</summary>
    void Update(IEntity owner, IEntity target, IEntity effect);

    /// <summary>Called when the unit that added the effect has changed.</summary>
    void Refresh(IEntity owner, IEntity target, IEntity effect);

    List<ITriggeredAbility> CreateHandleTriggerAbilities(AbilityEntities entities, IEntity effect, EventTriggerType triggerType);
    bool WillExecute(IEntity effect, AbilityEntities entities, EventTriggerType triggerType);
    void ExecuteFor(AbilityState abilityState, AbilityEntities entities, IEntity effect, EventTriggerType triggerType);

    /// <summary>The targets of the effect's reaction.</summary>
    TargetsSelector TargetExecuteFor();

    DamageBonus? DamageBonusForAttack(in AbilityEntities entities);
    DamageBonus? CappedDamageBonusForAttack(in AbilityEntities entities);
    PiercingBonus? PiercingBonusForAttack(in AbilityEntities entities);
    DamageBonus? DamageMalusForDefense(in AbilityEntities entities);
    DamageBonus? CappedDamageMalusForDefense(in AbilityEntities entities);
    HealBonus? HealBonus(in AbilityEntities entities);
    RepairBonus? RepairBonus(in AbilityEntities entities);
    HitsBonus? HitsBonusForAttack(in AbilityEntities entities, IEntity effect);
    RangeBonus? RangeBonusForMovement(in AbilityEntities entities, IEntity effect);
    RangeBonus? RangeBonusForDangerZone(in AbilityEntities entities, IEntity effect);
    ChanceBonus? CritChanceBonus(in AbilityEntities entities);
    AdditionalHits? AdditionalHits(in AbilityEntities entities, IEntity effect, bool isPrediction);
    AbilityState GetAbilityState(IEntity effect);
    DamageProfileType? GetOverrideDamageProfile(in AbilityEntities entities, IEntity effect);
    bool EntityIsImmuneToEffect(IEntity entity);

    /// <summary>Whether the effect counts as positive or negative for its targets; null for neither.</summary>
    UnitEffectType? GetUnitEffectType();

    /// <summary>The numbers for the effect's description; null when it has none.</summary>
    Dictionary<AbilityParam, int>? GetLocalizationData(AbilityState abilityState, AbilityEntities entities);
}
