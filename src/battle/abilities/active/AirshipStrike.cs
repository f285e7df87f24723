/*
 * Resolves a normal attack as one atomic group: the target takes the caster's attack stat, a
 * random enemy beside it takes the configured damage, mines are spawned nearby, and a modification
 * is stored on the owner. PredictAttack and the real hit share AttackAmount, so a change there
 * reaches both. The prediction covers the main target and leaves out the random second hit.
 */
namespace KalnBattle;

/// <summary>Drops mines around the target. Every use makes the next supply drop bigger.</summary>
public sealed class AirshipStrike_AttackAbility() : ANormalAttackAbility(
    new(false, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.Others)
{
    public static AbilityVariableType SupplyDropModificationVariableType => Var.extraSummons;

    public IAmountFormula AttackAmount() => DSL.StatAmount(DSL.Caster, StatType.Attack);

    public override DamagePredictionResult PredictAttack(AbilityEntities entities, AbilityState abilityState, bool bypassArmor) =>
        BattleQuery.GetAttackPrediction(
            entities.Caster, entities.Target, entities.CasterTile, AbilityType, () => AttackAmount().Calculate(entities), static () => 1, bypassArmor);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var other = DSL.PickRandomly(DSL.Enemies(DSL.Caster, DSL.AdjacentUnits(DSL.TargetTiles, unique: true)), 1);
        // The roll is an upper limit, since mines need a tile that is empty or has a steppable
        // unit: a roll of 3 with two such tiles places at most 2.
        var mines = DSL.RandomAmount(Variable(Var.minLandmines, abilityState), Variable(Var.maxLandmines, abilityState));
        var attack = Hit(DSL.Target, AttackAmount()) & Hit(other, MinMaxDamage(abilityState))
            & DSL.Spawn(
                DSL.Caster, DSL.PickRandomly(DSL.EmptyOrHasSteppableUnit(DSL.AdjacentTiles(DSL.TargetTiles)), mines),
                Config.GetStringConstant(Const.unitToSpawn), new() { OverrideStats = [.. PassiveLevel(abilityState)] })
            & DSL.AddAbilityModification(DSL.Owner, SupplyDropModificationVariableType, DSL.One);
        DSL.AtomicGroup(GroupType.AirshipStrike_Attack, () => Execute(attack, entities));
    }
}
