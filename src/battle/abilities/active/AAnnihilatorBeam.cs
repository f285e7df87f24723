namespace KalnBattle;

public abstract class AAnnihilatorBeamAbility(TargetingOptions targetingOptions, AbilityAttackType abilityAttackType)
    : AActiveAbility(targetingOptions, abilityAttackType)
{
    /// <summary>The tiles for the beams: those of the enemies that would take the most damage. Surplus beams go to free tiles near enemies, where a unit may be next turn.</summary>
    protected TargetsSelector SelectTargetTiles(AbilityState abilityState)
    {
        var beams = Constant(Const.nrOfTargets);
        var enemyTiles = DSL.Cache(DSL.TilesWithEnemies(DSL.Caster), matchAbilityEntities: false);
        var aimed = DSL.Min(DSL.Count(enemyTiles), beams);
        var freeTiles = DSL.SortByFormula(DSL.Randomize(DSL.CanAddUnit(DSL.AllTiles())), DSL.MinDistance(DSL.ActiveTarget, enemyTiles));
        return DSL.First(DSL.SortByFormula(enemyTiles, GetDamagePredictionFormula(abilityState)), aimed)
            + DSL.Last(freeTiles, DSL.Difference(beams, aimed));
    }

    protected IAmountFormula GetDamagePredictionFormula(AbilityState abilityState) => DSL.DamagePredictionFormula(
        DSL.Caster, DSL.ActiveTarget, DSL.Direct(AbilityType), MinMaxDamage(abilityState), DSL.Direct(GetHits()),
        GetDamageProfileOrDefault(DamageProfileType.Piercing), prioritizeKills: true);
}
