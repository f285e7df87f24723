namespace KalnBattle;

/// <summary>Strikes all adjacent enemies and turns to stone: the caster's health is doubled and its attack halved.</summary>
public sealed class RockFormAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.Others)
{
    /// <summary>The other adjacent enemies, once for each of their tiles that touches the caster. The target itself is included for each such tile but the first.</summary>
    public TargetsSelector AdjacentTargets()
    {
        var touching = DSL.AdjacentTiles(DSL.Caster);
        var others = DSL.Unique(DSL.Enemies(DSL.Caster, DSL.AdjacentUnits(DSL.Caster, unique: false)) - DSL.Target);
        var tilesOfTarget = touching & DSL.Tiles(DSL.Target);
        return DSL.Units((DSL.Tiles(others) & touching) + (tilesOfTarget - DSL.First(tilesOfTarget, 1)), unique: false);
    }

    public IAmountFormula MainDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);
    public IAmountFormula AdjacentDamage(AbilityState abilityState) => MinMaxAdjacentDamageAverage(abilityState);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var health = DSL.Double(DSL.StatAmount(DSL.Caster, StatType.Health, StatPart.Initial));
        var stoneForm = DSL.ChangeStat(DSL.Caster, new(StatType.Health, StatPart.Current), ChangeStatMode.Set, health)
            & DSL.ChangeStat(DSL.Caster, new(StatType.Health, StatPart.Maximum), ChangeStatMode.Set, health)
            & DSL.ChangeStat(
                DSL.Caster, new(StatType.Attack, StatPart.Current), ChangeStatMode.Remove, DSL.Half(DSL.StatAmount(DSL.Caster, StatType.Attack)));
        Execute(
            DSL.AttackWithAbilityDamage(DSL.Caster, DSL.Target, MinMaxDamage(abilityState), AbilityType, DamageType.Physical)
            + DSL.AttackWithAbilityDamage(DSL.Caster, AdjacentTargets(), MinMaxAdjacentDamage(abilityState), AbilityType, DamageType.Physical)
            + stoneForm,
            entities);
    }
}
