namespace KalnBattle;

/// <summary>Hits more often the more often the caster was repaired. Hits left over when the target dies go to other enemies. Each use costs health.</summary>
public sealed class PokkaPokkaPokkaAbility() : AActiveAbility(new(TargetingOptions.DefaultAttackDamageOptions), AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetNumHits() => DSL.Min(
        DSL.Sum(DSL.Direct(GetHits()), DSL.Multiply(DSL.TimesRepaired(DSL.Caster), Constant(Const.extraHits))), Constant(Const.maxNrOfHits));

    public IAmountFormula GetHitDamage(AbilityState abilityState) => MinMaxDamage(abilityState);

    public IAmountFormula GetHealthToLose() =>
        DSL.PercentageOf(DSL.StatAmount(DSL.Caster, StatType.Health, StatPart.Maximum), Constant(Const.healthPct));

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var others = DSL.Damageable(DSL.Unobscured(DSL.Caster, DSL.SurroundingEnemies(DSL.Owner, Constant(Const.range_2), unique: true)));
        var left = DSL.NumLeftOverHits(DSL.Target, AbilityType);
        // The number is drawn twice, once for the hits of each target and once for the number of targets, so a few hits may get lost.
        var shares = DSL.RandomAmountThatDivides(DSL.One, DSL.Min(left, DSL.Count(others)), left);
        var hitsForEach = DSL.Cache(DSL.ConditionalAmount(
            DSL.AmountIsGreaterThanZero(left) & DSL.AmountIsGreaterThanZero(others), DSL.Divide(left, shares), DSL.Zero));
        Execute(
            Strike(DSL.Target, GetHitDamage(abilityState), GetNumHits())
            & DSL.If(hitsForEach, Strike(DSL.PickRandomly(others, shares, includeTaunt: true), GetHitDamage(abilityState), hitsForEach))
            & DSL.If(
                DSL.IsAlive(DSL.Caster), DSL.ChangeStat(DSL.Owner, new(StatType.Health, StatPart.Current), ChangeStatMode.Remove, GetHealthToLose())),
            entities);
    }

    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) => new()
    {
        { AbilityLocaParamType.healthPctCurrent, GetHealthToLose().Calculate(entities) },
        { AbilityLocaParamType.nrOfHitsCurrent, GetNumHits().Calculate(entities) },
    };
}
