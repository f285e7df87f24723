namespace KalnBattle;

/// <summary>Up to four more waves of hits follow the first, each with a chance of its own.</summary>
public sealed class PsychicMaelstromAbility() : AActiveAbility(TargetingOptions.DefaultAbilityDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;
    public int GetNumHits() => GetHits();
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    /// <summary>In percent.</summary>
    /// <param name="hitNumber">The wave, from 1.</param>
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
