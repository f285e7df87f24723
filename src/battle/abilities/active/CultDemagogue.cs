/*
 * Works in three steps whose order matters: decoys appear on random free tiles around the target,
 * half of the decoys then found there give way to the second unit type, and the computer player
 * acts with the units of that type near the target. Since the tiles are searched and not
 * remembered from the first step, decoys from earlier uses count too.
 */
namespace KalnBattle;

/// <summary>Surrounds the target with decoys, replaces half of them by fighters, and lets these act.</summary>
public sealed class CultDemagogueAbility() : AActiveAbility(TargetingOptions.DefaultAbilityDamageOptions, AbilityAttackType.Others)
{
    public int GetDecoyAmount(AbilityState abilityState) => Config.GetVariableForLevel(Var.nrOfSummons, abilityState);

    public TargetsSelector PossibleTilesForDecoys() =>
        DSL.CanAddUnit(DSL.SurroundingTiles(DSL.Target, includeCenter: false, Constant(Const.range_2)), DSL.True);

    public TargetsSelector FriendlyDecoysAroundTarget() => UnitsAroundTarget(Const.unitId);
    public TargetsSelector FriendlyNeophytesAroundTarget() => UnitsAroundTarget(Const.unitId_2);

    /// <summary>
    /// Enemies are taken from the target's point of view, so this finds units hostile to the
    /// target, not to the caster.
    /// </summary>
    private TargetsSelector UnitsAroundTarget(AbilityConstantType id) =>
        DSL.UnitsWithId(DSL.SurroundingEnemies(DSL.Target, Constant(Const.range_2), unique: true), Config.GetStringConstant(id));

    /// <summary>The ability needs a free tile near the caster, or a decoy that is already on the board.</summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        // None means that no rule is broken. One free tile is enough, and the search through the
        // owner's living units runs only without one.
        if (BattleQuery.GetFreeSurroundingTiles(caster.GetMainTile(State), Config.GetNumberConstant(Const.range_2)).Count > 0) return TargetingRule.None;
        var decoy = Config.GetStringConstant(Const.unitId);
        foreach (var unit in BattleQuery.GetAllAliveUnits(caster.GetCurrentOwnerEntityId()))
            if (DSL.UnitsWithId(DSL.Get(unit), decoy).Count() > 0)
                return TargetingRule.None;
        return TargetingRule.TargetMatchesDynamicRule;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var decoys = FriendlyDecoysAroundTarget();
        // Half is rounded up: 5 decoys give 3 places, 1 gives 1, and 0 gives none. The cache keeps
        // the random pick the same each time it is read.
        var places = DSL.Cache(DSL.PickRandomly(DSL.Tiles(decoys), DSL.Half(DSL.Count(decoys), RoundingRule.Ceil)));
        Execute(
            DSL.Group(
                DSL.Spawn(DSL.Owner, DSL.PickRandomly(PossibleTilesForDecoys(), GetDecoyAmount(abilityState)), Config.GetStringConstant(Const.unitId), default),
                DSL.None(), GroupType.CultDemagogue_SummonDecoy)
            + DSL.Group(
                DSL.Spawn(DSL.Owner, places, Config.GetStringConstant(Const.unitId_2), SpawnUnitOptions.WithStatsFromConfig2(Config, abilityState)),
                DSL.None(), GroupType.CultDemagogue_SummonNeophyte)
            + DSL.PerformAIAction(FriendlyNeophytesAroundTarget(), actAsAGroup: false, forced: true),
            entities);
    }
}
