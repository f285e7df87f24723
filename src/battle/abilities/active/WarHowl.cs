/*
 * Puts one damage effect on the caster and the chosen friends for one turn.
 */
namespace KalnBattle;

/// <summary>Gives the caster and its friends without ranged weapons more damage this turn.</summary>
public sealed class WarHowlAbility() : AActiveAbility(
    new(TargetingOptions.SelfCastIfValidCasterTargetingOptions, TargetingRule.CasterHasNotMoved), AbilityAttackType.Others)
{
    /// <summary>
    /// Together with the next override, this lets the caster act on after the howl.
    /// </summary>
    public override IAbilityTrigger EndsTurn() => DSL.False;
    public override bool ActiveAbilityIsUsed(IEntity caster) => false;

    /// <summary>
    /// The owner is taken out here and added by the execution without the filters, so a caster with
    /// a ranged weapon gets the damage too.
    /// </summary>
    public TargetsSelector OtherBuffTargets() =>
        DSL.UnitsWithoutRangedWeapons(DSL.UnitsWithoutTrait(DSL.Friends(DSL.Owner, DSL.AllAliveUnits()) - DSL.Owner, UnitTrait.Summon));

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) =>
        Execute(AddEffect(EffectType.WarHowl_ExtraDamage_Unstoppable, DSL.Owner + OtherBuffTargets(), DSL.One), entities);
}
