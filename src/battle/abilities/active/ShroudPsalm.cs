/*
 * Picks a configured number of the caster's living friends and gives each of them armor, a
 * protective effect and vengeance. GetFriends serves both the check whether the caster may cast
 * and the choice of targets, so a cast that passes the check starts with at least one candidate.
 */
namespace KalnBattle;

/// <summary>Protects some friends for a round, and gives them vengeance. Friends with the ability VengeanceForTheSerathon come first.</summary>
public sealed class ShroudPsalmAbility() : AActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    protected override TargetingRule GetDynamicInvalidCasterReason(IEntity caster, List<IEntity> casterTiles) =>
        GetFriends(DSL.Get(caster)).Count() > 0 ? base.GetDynamicInvalidCasterReason(caster, casterTiles) : TargetingRule.CasterMatchesDynamicRule;

    private TargetsSelector GetFriends(TargetsSelector caster) => DSL.Friends(caster, DSL.AllAliveUnits()) - caster;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Holders of the ability score 9 to 11 and other friends -1 to 1, so chance changes the
        // order only within each group.
        var priority = DSL.Sum(
            DSL.ConditionalAmount(DSL.UnitHasTriggeredAbility(DSL.ActiveTarget, TriggeredAbilityType.VengeanceForTheSerathon), 10, 0), DSL.RandomAmount(-1, 1));
        // Cached because the choice is random: all three effects must reach the same friends.
        var targets = DSL.Cache(
            DSL.First(DSL.SortByFormula(DSL.Randomize(GetFriends(DSL.Caster)), priority), Constant(Const.nrOfTargets)), matchAbilityEntities: false);
        var turns = DSL.TurnsFromRounds(1);
        Execute(
            AddEffect(EffectType.ShroudPsalm, targets, turns)
            + DSL.AddStaticStatModifierEffect(targets, EffectType.ShroudPsalm_Armor, StatType.FixedArmor, Variable(Var.extraArmor, abilityState), turns)
            + DSL.AddEffect(
                EffectType.MachineVengeance, AbilityStateReference, DSL.Owner, targets,
                new AddEffectBehaviourOptions { StartLevel = Constant(Const.effectLevel) }),
            entities);
    }
}
