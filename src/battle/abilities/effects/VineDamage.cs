/*
 * Sits on a tile and works on the units standing there. Applying it gives them a sub-effect that
 * blocks movement for the same number of turns; when their turn starts, the trigger lets the tile
 * attack them.
 */
namespace KalnBattle;

/// <summary>Vines hold the units on the tile, and damage them at the start of their turn.</summary>
public sealed class VineDamageEffect() : BaseEffect(TriggeredAbilityType.VinesTileDamage, affinity: UnitAffinity.Green)
{
    private TargetsSelector Caught => DSL.Units(DSL.Owner, unique: true);

    protected override bool CanBeImmuneTo => true;
    protected override TargetsSelector Targets => Caught;

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        AddSubEffectWithSameTurns(effect, target, EffectType.Vines_BlockMovement);

    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.TurnStart_EnvironmentEffects) & DSL.HasUnit(DSL.Owner) & DSL.IsTurnOf(Caught);
    public override TargetsSelector TargetExecuteFor() => Caught;

    /// <summary>
    /// The tile itself is the attacker. Damage is a share of the initial health, so wounds do not
    /// lower it: 10 percent of an initial 50 is 5, even for a unit with 20 left.
    /// </summary>
    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.AttackWithAbilityDamage(
            DSL.First(DSL.Tiles(DSL.Owner), 1), Caught,
            DSL.PercentageOf(DSL.StatAmount(Caught, StatType.Health, StatPart.Initial), Constant(Const.hpPct)), EffectType, DamageType.Physical);
}
