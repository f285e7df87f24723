namespace KalnBattle;

/// <summary>Strikes the enemies on burning tiles of an area, and then sets the whole area on fire. The chance of critical hits rises with every use.</summary>
public sealed class DaemonicOrdnanceAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetIsTile | TargetingRule.AllowObscuredTarget | TargetingRule.AllowNullCasterTile),
    AbilityAttackType.DirectTargetAttack)
{
    private static readonly Stat _criticalDamage = new(StatType.CriticalDamage, StatPart.Current);

    public TargetsSelector GetTargetAreaTiles() => GetMachineTargetArea(DSL);

    public TargetsSelector GetAllDamageableTargets() =>
        DSL.Enemies(DSL.Caster, DSL.Units(DSL.Filter(GetTargetAreaTiles(), DSL.HasEffect(DSL.ActiveTarget, EffectType.Fire)), unique: true));

    public IAmountFormula GetDamage(AbilityState abilityState, bool isPrediction) => MinMaxDamage(abilityState, isPrediction);

    /// <summary>The target tile and the two tiles behind it, seen from the side on which the current player's machines stand.</summary>
    public static TargetsSelector GetMachineTargetArea(DSLFactory dsl) => dsl.TilesInTriangleShape(
        dsl.Target,
        dsl.ConditionalAmount(dsl.IsPositionMachineForCurrentPlayer(MachineOfWarPosition.Bottom), (int)Corner.NorthEast, (int)Corner.SouthWest));

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        const EffectType critChance = EffectType.DaemonicOrdnance_ExtraCritChance;
        var uses = DSL.Sum(DSL.TotalActiveAbilityUsed(DSL.Owner, AbilityType), DSL.One);
        var extraCritDamage = Variable(Var.extraCritDmg, abilityState);
        var extraCritChance = DSL.Multiply(uses, Variable(Var.extraCritChance, abilityState));
        Execute(
            DSL.ChangeStat(DSL.Owner, _criticalDamage, ChangeStatMode.Add, extraCritDamage)
            + Strike(GetAllDamageableTargets(), MinMaxDamage(abilityState))
            + DSL.ChangeStat(DSL.Owner, _criticalDamage, ChangeStatMode.Remove, extraCritDamage)
            + DSL.If(
                DSL.HasEffect(DSL.Owner, critChance),
                DSL.AddOrUpdateStaticStatModifierEffect(DSL.Owner, critChance, StatType.CriticalChance, extraCritChance))
            + AddEffect(EffectType.Fire, GetTargetAreaTiles()),
            entities);
    }
}
