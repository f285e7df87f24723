namespace KalnBattle;

/// <summary>Active while the owner has little health, which makes its hammer stronger.</summary>
public sealed class HammerOfWrath_ConditionalDamageEffect() : BaseEffect(ActiveAbilityType.HammerOfWrath)
{
    protected override AbilityTrigger ActiveWhen => GetDoubleCondition();

    public AbilityTrigger GetDoubleCondition() => DSL.StatPercentageIsBelowOrEqual(
        DSL.Owner, StatType.Health, DSL.ConfigConst(ActiveAbilityType.HammerOfWrath, DSL.Owner, Const.healthPct));
}
