namespace KalnBattle;

/// <summary>Makes all friends of the caster's kind attack from where they stand.</summary>
public sealed class MyWillBeDoneAbility() : AActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    public TargetsSelector GetAffectedSkorrani() =>
        DSL.UnitsFromFaction(DSL.Friends(DSL.Owner, DSL.AllAliveUnits()) - DSL.Owner, UnitFaction.Skorrani);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) =>
        Execute(DSL.PerformAIAttackFromCurrentPosition(GetAffectedSkorrani()), entities);
}
