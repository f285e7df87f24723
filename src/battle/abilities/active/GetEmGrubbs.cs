/*
 * Fills the free tiles that lie between the caster and its enemies with units, lets them attack
 * and then binds the attacked enemies to them. The tile selector also decides whether the ability
 * can be cast. Spawning, attacking and taunting must happen in this order, as each step reads what
 * the one before it left behind.
 */
namespace KalnBattle;

/// <summary>Spawns units next to the enemies around the caster. The spawned units attack, and their targets are forced to attack them in return.</summary>
public sealed class GetEmGrubbsAbility() : AActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    /// <summary>
    /// A tile has to meet both conditions: free and next to the caster, and next to an enemy.
    /// Steppable enemies don't count, so a tile beside nothing else is left out.
    /// </summary>
    public TargetsSelector GetSpawnTileSelector() =>
        DSL.CanAddUnit(DSL.AdjacentTiles(DSL.CasterTile))
        & DSL.AdjacentTiles(DSL.UnitsWithoutTrait(DSL.Enemies(DSL.Caster, DSL.AllAliveUnits()), UnitTrait.Steppable));

    protected override TargetingRule GetDynamicInvalidCasterReason(IEntity caster, List<IEntity> casterTiles) =>
        GetSpawnTileSelector().Count(new(caster: caster, casterTiles: casterTiles)) == 0
            ? TargetingRule.TargetMatchesDynamicRule
            : TargetingRule.None;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The cache is essential: once the units stand there, the tiles are no longer free, and a
        // fresh search would not find them for the attack.
        var tiles = DSL.Cache(GetSpawnTileSelector());
        var options = SpawnUnitOptions.WithStatsFromConfig(Config, abilityState, DSL.AbilityLevelAmount(DSL.Owner, ActiveAbilityType.GetEmGrubbs));
        ExecuteAtomic(DSL.Spawn(DSL.Caster, tiles, Config.GetStringConstant(Const.unitId), options), entities, GroupType.GetEmGrubbs_AtomicGroup);
        Execute(DSL.PerformAIAttackFromCurrentPosition(DSL.Units(tiles, unique: true)) + DSL.Foreach(DSL.Children(DSL.Owner), Taunt), entities);
    }

    /// <summary>
    /// The owner's children can include units from earlier casts. Only those that have attacked but
    /// not yet started a turn are fresh, so one with 2 attacks and 1 started turn is passed over.
    /// The last unit it attacked is taunted for one round.
    /// </summary>
    private AbilityBehaviour Taunt(TargetsSelector child) => DSL.If(
        DSL.AmountIsGreaterThanZero(DSL.TotalAttacksMade(child)) & DSL.AmountIsEqual(DSL.UnitTurnsStarted(child), DSL.Zero),
        DSL.AddBondEffect(
            EffectType.Taunted_OnlySpecificTargets, AbilityStateReference, child, DSL.LastUnitAttackedBy(child), child, DSL.TurnsFromRounds(1)));
}
