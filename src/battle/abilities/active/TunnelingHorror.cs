/*
 * Splits one manoeuvre into two abilities that are linked by the bond effect
 * TunnelingHorror_PendingSummon. The first takes the caster off its tiles and puts the mark on the
 * target tile, bonded to the caster. The second finds the mark through that bond, puts the caster
 * back on the board, lets it attack, removes the mark and finishes the turn.
 */
namespace KalnBattle;

/// <summary>Takes the caster underground, and marks the tile where it will emerge.</summary>
public sealed class TunnelingHorrorAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFree | TargetingRule.TargetIsNotSteppable),
    AbilityAttackType.Others)
{
    /// <summary>
    /// A tile that already has the mark is refused, even if the effect is inactive, and so is any
    /// target while the caster stands on a temporary tile.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target?.HasEffect(State, EffectType.TunnelingHorror_PendingSummon, onlyActive: false) == true || casterTiles.Exists(tile => tile.IsTemporary())
            ? TargetingRule.TargetMatchesDynamicRule
            : TargetingRule.None;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // From here on the caster has no tile, which is why the second ability allows a null
        // caster tile.
        Execute(DSL.RemoveUnitFromItsTiles(DSL.Owner, removeTileFromUnit: true), entities);
        Execute(DSL.RemoveAllForcedAttackTargets(DSL.Owner), entities);
        Execute(
            DSL.AddBondEffect(EffectType.TunnelingHorror_PendingSummon, AbilityStateReference, DSL.Caster, DSL.TargetTiles, DSL.Caster), entities);
    }
}

/// <summary>Lets the caster emerge on the marked tile, or near enemies when that tile is taken, and attack.</summary>
public sealed class TunnelingHorror_AppearAbility() : AActiveAbility(
    new(true, TargetingRange.CasterOnly, RangedBool.False, TargetingRule.AllowNullCasterTile | TargetingRule.TargetIsCaster), AbilityAttackType.Others)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Filtering by the bond with this caster keeps the marks of other units out.
        var marks = DSL.BondEffects(DSL.AllTiles(), EffectType.TunnelingHorror_PendingSummon, DSL.Caster);
        // Fixed as an entity now, so the later steps mean the same tile.
        var marked = DSL.Get([.. DSL.First(DSL.EffectTarget(marks), 1).Select(entities)]);
        var free = DSL.CanAddUnit(DSL.AllTiles());
        var nextToEnemy = DSL.TriggerBoolNumber(DSL.HasAdjacentEnemies(DSL.Owner, DSL.ActiveTarget, includeSteppableOrObjects: false));
        // Shuffled before the sort, so chance decides among equally good tiles.
        var fallback = DSL.First(DSL.SortByFormula(DSL.Randomize(free), nextToEnemy), 1);
        // The order matters: a unit on the marked tile is pushed away first, and then the tile is
        // tested again. If it still can't be entered, the caster takes the fallback. When no tile
        // on the board is free, the caster dies instead.
        Execute(
            DSL.If(
                free,
                DSL.If(
                    DSL.HasUnit(marked),
                    DSL.PushToPrioritizedTiles(
                        DSL.Caster, DSL.Units(marked, unique: true), DSL.RandomAdjacentFreeTile(marked, DSL.One), knockbackDamage: true))
                + DSL.If(DSL.IsCanAddUnit(marked), DSL.MoveUnit(DSL.Caster, marked), DSL.MoveUnit(DSL.Caster, fallback))
                + DSL.PerformAIAttackFromCurrentPosition(DSL.Caster)
                + DSL.RemoveEffect(marked, EffectType.TunnelingHorror_PendingSummon)
                + DSL.FinishTurn(DSL.Caster),
                DSL.Kill(DSL.Caster, DSL.Caster, KillUnitBehaviourOptions.ForDirectKill())),
            entities);
    }
}
