
/*
 * Draws a number of units in proportion to the free tiles around the owner, and spawns them on
 * random ones. GetRange supplies the radius for targeting, for the ability's text and for the
 * spawn area, so the three agree.
 */
namespace KalnBattle;

/// <summary>Spawns units on some of the free tiles in the caster's aura. It can be used once in a battle.</summary>
public sealed class SpawnShamblorsAbility() : AActiveAbility(
    new(
        true, TargetingRange.CustomRange(GetRange), RangedBool.False,
        TargetingRule.AddCasterIfAtLeastOneFreeTileInRange | TargetingRule.TargetIsCaster),
    AbilityAttackType.SummonAndAttackTarget)
{
    private static int GetRange(IEntity owner) => ContagionsOfOshpel_ArmorReduction_Effect.CalculateRange(owner);

    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;

    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) =>
        new() { [AbilityLocaParamType.rangeCurrent] = GetRange(entities.Owner) };

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var tiles = DSL.CanAddUnit(DSL.SurroundingTiles(DSL.Owner, includeCenter: false, GetRange(entities.Owner)));
        var count = DSL.Direct(tiles.Count(entities));
        // The chances are percentages per free tile. With chances of 25 and 50 and 7 tiles, the
        // draw lies between 175 and 350; a draw of 210 gives 2.1, rounded up to 3 units.
        var amount = DSL.Divide(
            DSL.RandomAmount(DSL.Multiply(Variable(Var.chance, abilityState), count), DSL.Multiply(Variable(Var.chance_2, abilityState), count)),
            DSL.OneHundred, RoundingRule.Ceil);
        // Each new unit attacks at once from the tile on which it appears.
        Execute(
            DSL.Spawn(
                DSL.Owner, DSL.PickRandomly(tiles, amount), Config.GetStringConstant(Const.unitId),
                SummonOptions(abilityState) with { Behaviour = DSL.PerformAIAttackFromCurrentPosition(DSL.ActiveTarget) }),
            entities);
    }
}
