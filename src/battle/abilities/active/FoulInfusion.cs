/*
 * Gives an effect with extra hits to chaos friends in range and to the caster, and follows it with
 * a normal attack on a random neighbour. Targeting and execution both take their range from
 * ContagionsOfOshpel, so a change to that aura also moves the reach of this ability.
 */
namespace KalnBattle;

/// <summary>Gives friends of chaos in the caster's aura, and the caster itself, more hits. The caster also attacks an adjacent enemy.</summary>
public sealed class FoulInfusionAbility() : AActiveAbility(
    new(
        true, TargetingRange.CustomRange(GetRange), RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.AddCaster | TargetingRule.TargetIsFriendly),
    AbilityAttackType.Others)
{
    private static int GetRange(IEntity owner) => ContagionsOfOshpel_ArmorReduction_Effect.CalculateRange(owner);

    /// <summary>
    /// This check is for friends; the caster comes in through AddCaster and is added by name in
    /// ExecuteBehaviour, with or without the Chaos trait.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target.HasTrait(UnitTrait.Chaos) ? TargetingRule.None : TargetingRule.TargetMatchesDynamicRule;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var friends = DSL.SurroundingFriends(DSL.Caster, DSL.ContagionsOfOshpelRange(DSL.Owner), unique: true);
        // At most one enemy is picked, and only among those that can be attacked.
        var victim = DSL.PickRandomly(DSL.Attackable(DSL.AdjacentEnemies(DSL.Caster, unique: true)), 1);
        // The effect comes before the attack, so that the caster already has its extra hits when
        // it strikes.
        Execute(
            DSL.AddEffect(
                EffectType.FoulInfusion_ExtraHits, AbilityStateReference, DSL.Caster, DSL.UnitsWithTrait(friends, UnitTrait.Chaos) + DSL.Caster,
                DSL.TurnsFromRounds(2))
            + DSL.UseNormalAttack(DSL.Caster, victim, AbilityType),
            entities);
    }
}
