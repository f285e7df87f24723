namespace KalnBattle;

/// <summary>Has no behaviour: the computer player reads from it which summoned units the owner prefers to devour.</summary>
public sealed class NomNomAbility : AfterOwnMoveAbility
{
    public override AbilityPriority Priority => AbilityPriority.Last;

    public TargetsSelector AdjacentSummons(ITargetsSelector origin) => DSL.UnitsWithTrait(DSL.AdjacentUnits(origin, unique: true), UnitTrait.Summon);
    public TargetsSelector AdjacentEnemySummons(ITargetsSelector origin) => DSL.Enemies(DSL.Caster, AdjacentSummons(origin));
    public TargetsSelector AdjacentFriendlySummons(ITargetsSelector origin) => DSL.Friends(DSL.Caster, AdjacentSummons(origin));

    /// <summary>The adjacent summoned units, enemies first, otherwise in random order.</summary>
    public TargetsSelector AdjacentSortedSummons(ITargetsSelector origin) =>
        DSL.Randomize(AdjacentEnemySummons(origin)) + DSL.Randomize(AdjacentFriendlySummons(origin));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Nothing();
}
