/*
 * Puts two effects of equal duration on the owner, one for teleporting back in and one for extra
 * damage. Before that, if the owner has not moved, it triggers battle fatigue on the enemies in
 * range and pins them.
 */
namespace KalnBattle;

/// <summary>Removes the caster from the board until it returns in another place. A caster that has not moved yet also frightens the enemies around it.</summary>
public sealed class FearOfTheUnseenAbility() : AActiveAbility(
    new(true, TargetingRange.CasterOnly, RangedBool.False, TargetingRule.AddCasterIfMatchesDynamicRule | TargetingRule.CasterHasNotMoved),
    AbilityAttackType.Others)
{
    /// <summary>
    /// A caster that is already teleporting is refused, so the ability cannot be stacked on a
    /// pending return.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidCasterReason(IEntity caster, List<IEntity> casterTiles) =>
        caster.IsTeleporting(State) ? TargetingRule.CasterMatchesDynamicRule : TargetingRule.None;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var scared = DSL.NonSteppableOrObjectUnits(
            DSL.Enemies(DSL.Owner, DSL.SurroundingUnits(DSL.Owner, Constant(Const.range), unique: true, includeCenter: true)));
        // One turn more than a round: if a round has two turns, both effects last three.
        var turns = DSL.Sum(DSL.TurnsFromRounds(1), DSL.One);
        Execute(
            DSL.If(
                !DSL.HasFlag(DSL.Owner, UnitFlag.Moved),
                DSL.TriggerAbility(scared, TriggeredAbilityType.BattleFatigue, DSL.Actor, DSL.Caster, DSL.Target)
                + DSL.AddEffect(EffectType.Pinned, AbilityStateReference, DSL.Caster, scared))
            + DSL.AddEffect(EffectType.FearOfTheUnseen_TeleportingIn, AbilityStateReference, DSL.Owner, turns)
            + DSL.AddEffect(EffectType.FearOfTheUnseen_ExtraDamage, AbilityStateReference, DSL.Owner, turns),
            entities);
    }
}
