namespace KalnBattle;

/// <summary>Does nothing. It is used in place of abilities that do not exist.</summary>
public sealed class NoneAbility() : ADeprecatedActiveAbility(
    new(false, TargetingRange.CustomRange(0), RangedBool.False, TargetingRule.TargetIsInRange), AbilityAttackType.Others)
{
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => true;
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) => DSL.Nothing();
}
