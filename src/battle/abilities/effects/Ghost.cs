/*
 * Brings a unit back on the tile that owns the effect. SourceUnit is the unit concerned: its
 * coming death starts the behaviour in CreateTargetTriggerBehaviour, while the further triggers
 * remove the effect once it has lost its use. The done mark stays with the unit, so another ghost
 * with the same mark does not revive it again.
 */
namespace KalnBattle;

/// <summary>An effect on the tile that a unit has left. If the unit dies, it returns to this tile once, as long as the tile is free.</summary>
/// <param name="doneEffectType">The effect that marks a unit that has returned.</param>
public sealed class GhostEffect(EffectType doneEffectType, AbilityOrEffect abilityOrEffect) : BaseEffect(abilityOrEffect)
{
    private readonly EffectType _doneEffectType = doneEffectType;

    protected override AbilityTrigger ActiveWhen => DSL.IsCanAddUnit(DSL.Owner);
    protected override AbilityTrigger ReactsWhen => DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.AreEqual(DSL.Target, SourceUnit);

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities)
    {
        var unit = GetSourceUnitSelector(effect);
        // TimeFlux revives with the configured hp for the ability's level, other abilities with
        // the unit's initial health. UnitSelectionType.Any is needed because the unit is no longer
        // alive when its health is read.
        var health = SourceAbility == TriggeredAbilityType.TimeFlux
            ? DSL.Direct(Config.GetVariableForLevel(Var.hp, abilityState))
            : DSL.StatAmount(unit, StatType.Health, StatPart.Initial, selectionType: UnitSelectionType.Any);
        // The removal is part of the condition's result: if the unit is alive or already marked,
        // nothing is revived and the effect stays.
        return DSL.If(
            !DSL.IsAlive(unit) & !DSL.HasEffect(unit, _doneEffectType),
            DSL.AddEffect(_doneEffectType, DSL.Direct(GetAbilityStateReference(effect)), unit)
            + DSL.Revive(unit, unit, health, HealType.Any, EffectType, DSL.Owner) + GetRemoveEffectBehaviour(effect));
    }

    /// <summary>
    /// The effect goes when the source unit is about to move again or another unit enters the tile.
    /// On UnitDeath it goes only if it is inactive, as an active one has already had its chance
    /// before the death.
    /// </summary>
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType switch
        {
            EventTriggerType.PreUnitMove => React(DSL.AreEqual(DSL.Caster, SourceUnit), GetRemoveEffectBehaviour(effect)),
            EventTriggerType.UnitPositionChanged_1 =>
                React(!DSL.AreEqual(DSL.Caster, SourceUnit) & DSL.OwnerIsTargetTile, GetRemoveEffectBehaviour(effect)),
            EventTriggerType.UnitDeath => React(
                DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.AreEqual(DSL.Target, SourceUnit) & !DSL.IsEffectActive(DSL.Effect),
                GetRemoveEffectBehaviour(effect)),
            _ => null,
        };
}
