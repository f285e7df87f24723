/*
 * Extends the owner's ranged attacks along the line from the caster's tile through the target.
 * Units on the tile behind are attacked, and the fire goes on that tile and the target's own
 * tiles, as far as they are walkable.
 */
namespace KalnBattle;

/// <summary>The owner's ranged attacks also hit the unit behind the target, and set the ground on fire.</summary>
public sealed class IgnivaneAbility : BaseTriggeredAbility
{
    public override bool AllowInAtomicMode => true;

    private TargetsSelector TileBehindTarget => DSL.TileBehindFilled(DSL.CasterTile, DSL.Target);

    public TargetsSelector GetUnitBehindTarget() => DSL.Units(TileBehindTarget, unique: true);

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.AttackInAtomicGroup) & DSL.OwnerIsActor & DSL.IsRangedAttack();

    /// <summary>
    /// The fire is aimed at tiles, so it needs no unit behind the target.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAttackDamage(DSL.Caster, GetUnitBehindTarget(), MinMaxDamage(abilityState), GetDamageProfile(), GetHits(), AbilityType)
        + DSL.AddEffect(EffectType.Fire, AbilityStateReference, DSL.Walkable(TileBehindTarget + DSL.Tiles(DSL.Target)));
}
