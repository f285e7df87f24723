/*
 * Marks the target, then either lays new mines or uses those already there, depending on how many
 * of the caster's mines are alive. Laying spawns them on free tiles next to the target. Otherwise
 * the mines move by AI and those beside enemies are killed.
 */
namespace KalnBattle;

/// <summary>Places mines around an enemy. Once there are enough, they creep toward it instead, and explode next to enemies.</summary>
public sealed class BioMinefieldAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetHasFreeAdjacentTile | TargetingRule.TargetIsEnemy | TargetingRule.AllowNullCasterTile),
    AbilityAttackType.Others)
{
    private readonly UtilityDefinition _pushDefinition = new(UtilityType.BioMinefield_MoveTowardsTarget);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Every living child of the owner counts as a mine.
        var mines = DSL.Alive(DSL.Children(DSL.Owner));
        var atEnemies = DSL.Filter(mines, DSL.HasAdjacentEnemies(DSL.ActiveTarget, DSL.Tiles(DSL.ActiveTarget), includeSteppableOrObjects: false));
        // Mines whose movement is blocked by a taunt do not move, but they can still explode,
        // since atEnemies is drawn from all mines.
        var explode = DSL.PerformAIMovement(DSL.EntitiesWithoutEffects(mines, [EffectType.Taunted_BlockMovement]), DSL.One, _pushDefinition)
            & DSL.Kill(DSL.ActiveTarget, atEnemies);
        // The level and multiplier of the ability are passed on, so the mines' stats follow its
        // strength.
        var options = SpawnUnitOptions.WithStatsFromConfig(
            Config, abilityState, DSL.Direct(abilityState.Level.GetValue()), DSL.Direct(abilityState.VariableMultiplierPercentage));
        var lay = DSL.Spawn(
            DSL.Caster, DSL.RandomAdjacentFreeTile(DSL.Target, Constant(Const.nrOfSummons_2)), Config.GetStringConstant(Const.unitId), options);
        // With nrOfSummons at 3, two living mines lead to laying and three to exploding.
        Execute(
            AddEffect(EffectType.BioMinefield_Target, DSL.Target, DSL.One)
            & DSL.If(DSL.AmountIsEqualOrGreater(mines, Constant(Const.nrOfSummons)), explode, lay),
            entities);
    }
}
