/*
 * Chains two spawns, a movement bonus, extra hits, an attack by each affected unit and the end of
 * their turns. The bonuses come before the attacks so that these profit from them, and the turns
 * end last because the units still have to act.
 */
namespace KalnBattle;

/// <summary>Spawns reinforcements at the edge of the board, and makes all friends of the caster's faction attack.</summary>
public sealed class DaGreatHurrokAbility() : AActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;

    /// <summary>
    /// Grows with the opposition: 4 living enemies and a constant of 2 ask for 8 units.
    /// </summary>
    public IAmountFormula AmountOfSummon2() =>
        DSL.Multiply(DSL.Count(DSL.Enemies(DSL.Caster, DSL.AllAliveUnits())), Constant(Const.nrOfSummons_2));

    public TargetsSelector GetPeople(IEntity caster) => DSL.UnitsFromFaction(DSL.Friends(DSL.Caster, DSL.AllAliveUnits()), caster.GetFaction());

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Cached so that the four later steps work on one and the same set of units.
        var people = DSL.Cache(GetPeople(entities.Caster));
        Execute(
            SpawnBehavior(Const.unitId, SummonOptions(abilityState), Constant(Const.nrOfSummons))
            & SpawnBehavior(Const.unitId_2, SpawnUnitOptions.WithStatsFromConfig2(Config, abilityState), AmountOfSummon2())
            & DSL.AddStaticStatModifierEffect(
                people, EffectType.DaGreatHurrok_ExtraMovment, StatType.Movement, Constant(Const.extraMovement), turns: 1, isHidden: true)
            & DSL.AddEffect(EffectType.DaGreatHurrok_ExtraHits, AbilityStateReference, people)
            & DSL.Foreach(people, unit => DSL.PerformAIAttack(unit))
            & DSL.FinishTurn(people),
            entities);
    }

    /// <summary>Spawns units in the highest free rows. Within a row, tiles without a steppable unit come first.</summary>
    private AbilityBehaviour SpawnBehavior(AbilityConstantType unitId, SpawnUnitOptions options, IAmountFormula amount)
    {
        // The key is 1 for a tile with a steppable unit and 0 for others, and the smaller key
        // comes first.
        var tiles = DSL.SortByRow(
            DSL.CanAddUnit(DSL.AllTiles()), sameColumnIsRandom: true, DSL.ConditionalAmount(DSL.HasTrait(DSL.ActiveTarget, UnitTrait.Steppable), 1, 0));
        return DSL.Spawn(DSL.Caster, DSL.First(tiles, amount), Config.GetStringConstant(unitId), options);
    }
}
