namespace KalnBattle;

/// <summary>Active while the owner is so badly wounded that its hammer strikes harder.</summary>
public sealed class HammerOfWrath_ConditionalDamageEffect() : BaseEffect(ActiveAbilityType.HammerOfWrath)
{
    protected override AbilityTrigger ActiveWhen => GetDoubleCondition();

    public AbilityTrigger GetDoubleCondition() => DSL.StatPercentageIsBelowOrEqual(
        DSL.Owner, StatType.Health, DSL.ConfigConst(ActiveAbilityType.HammerOfWrath, DSL.Owner, Const.healthPct));
}
