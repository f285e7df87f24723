using KalnCore;

namespace KalnBattle;

/// <summary>
/// What an effect does. One object serves all effects of its type in a battle; each of them has an entity of its own,
/// which goes by the name of effect here.
/// </summary>
public interface IEffect : ITriggerable
{
    void Init(
        EffectType effectType, DSLFactory dsl, IBattleQuery query, IMatchState state, AbilityConfiguration config, IOperationProcessor operationProcessor,
        IStreamDispatcher events, IEffectsQuery effectsQuery, IKalnLogger logger);

    /// <summary>Refreshes may switch it on and off.</summary>
    bool HasAutomaticActivation { get; }

    bool KeepOnRevive { get; }
    bool KeepOnChangeOwner { get; }
    KillUnitStep RemoveOnDeathStep { get; }

    /// <summary>Adding it again never updates the one that is there.</summary>
    bool AlwaysCreateOneEntityPerEffect { get; }

    /// <summary>The ability or effect whose configuration it uses.</summary>
    AbilityOrEffect? SourceAbility { get; }

    /// <summary>The trait whose configuration it uses.</summary>
    UnitTrait? SourceTrait { get; }

    AbilityAttackType AbilityAttackType { get; }
    int Priority { get; }

    bool ShouldBeActive(AbilityEntities entities, IEntity effect);
    bool ShouldRefreshForTrigger(RefreshEffectTrigger trigger);

    /// <summary>Whom it affects, in a list from the pool, which the caller disposes.</summary>
    DisposableList<IEntity> GetTargets(AbilityEntities entities, IEntity effect);

    void Apply(IEntity owner, IEntity target, IEntity effect);
    void Revert(IEntity owner, IEntity target, IEntity effect);

    /// <summary>The same effect was added again.</summary>
    void Update(IEntity owner, IEntity target, IEntity effect);

    /// <summary>The unit behind the effect has changed.</summary>
    void Refresh(IEntity owner, IEntity target, IEntity effect);

    List<ITriggeredAbility> CreateHandleTriggerAbilities(AbilityEntities entities, IEntity effect, EventTriggerType triggerType);
    bool WillExecute(IEntity effect, AbilityEntities entities, EventTriggerType triggerType);
    void ExecuteFor(AbilityState abilityState, AbilityEntities entities, IEntity effect, EventTriggerType triggerType);

    /// <summary>Whom its reaction is aimed at.</summary>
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

    /// <summary>Whether it counts for its target as good or bad, if either.</summary>
    UnitEffectType? GetUnitEffectType();

    /// <summary>The numbers of its description; none when it has none.</summary>
    Dictionary<AbilityParam, int>? GetLocalizationData(AbilityState abilityState, AbilityEntities entities);
}
