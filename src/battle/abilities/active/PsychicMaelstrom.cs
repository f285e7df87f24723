namespace KalnBattle;

/// <summary>Hits in one wave, and in up to four more, each with its own chance.</summary>
public sealed class PsychicMaelstromAbility() : AActiveAbility(TargetingOptions.DefaultAbilityDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;
    public int GetNumHits() => GetHits();
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    /// <summary>The chance of the wave, in percent.</summary>
    /// <param name="hitNumber">The number of the wave, from 1.</param>
    public int GetRollChanceForHitNumber(int hitNumber) => hitNumber switch
    {
        1 => 100,
        2 => Config.GetNumberConstant(Const.chance),
        3 => Config.GetNumberConstant(Const.chance_2),
        4 => Config.GetNumberConstant(Const.chance_3),
        _ => Config.GetNumberConstant(Const.chance_4),
    };

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var waves = DSL.Sum(DSL.One, Wave(2), Wave(3), Wave(4), Wave(5));
        ExecuteAtomic(
            StrikeWithAbility(DSL.Target, MinMaxDamage(abilityState), DSL.Multiply(DSL.Direct(GetHits()), waves)), entities,
            GroupType.PsychicMaelstrom_Attack);
    }

    private IAmountFormula Wave(int number) => DSL.TriggerBoolNumber(DSL.Maybe(GetRollChanceForHitNumber(number)));
}
