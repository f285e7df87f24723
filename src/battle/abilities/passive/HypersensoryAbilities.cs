/*
 * Gives the owner a minimal health effect and, separately, lets it react to attacks in an enemy's
 * turn. The reaction picks a tile, moves there, spawns a decoy near the tile just left and then
 * tests whether the attacker is in range for a shot. The HasBeenAttacked effect, added at the end,
 * keeps the reaction from running again while it lasts.
 */
namespace KalnBattle;

public sealed class HypersensoryAbilitiesAbility() : OwnerEffect(EffectType.HypersensoryAbilities_MinimalHealth);

/// <summary>At the first attack in an enemy's turn, the owner moves away, leaves a decoy, and shoots back if it can.</summary>
public sealed class HypersensoryAbilitiesAbility_MoveAndSpawnDecoy : BaseTriggeredAbility
{
    /// <summary>
    /// The trigger passes only while the count is below this limit, so at 0 or 1.
    /// </summary>
    private const int MaxAttacks = 2;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.Attack) & DSL.OwnerOrOwnerTileIsTarget & DSL.IsEnemyTurn(DSL.Owner)
        & !DSL.HasEffect(DSL.Owner, EffectType.HypersensoryAbilities_HasBeenAttacked)
        & !DSL.HasBeenAttackedAmountThisTurnIsEqualOrGreater(DSL.Owner, DSL.Direct(MaxAttacks));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // The list is shuffled, so it is cached to let the test for free tiles and the move work
        // on the same result.
        var tiles = DSL.Cache(GetTiles(), matchAbilityEntities: false);
        var evade = DSL.MoveUnit(DSL.Owner, DSL.First(tiles, 1)) + SpawnDecoy() + DSL.RefreshEffects();
        var shot = DSL.AttackWithAttackDamage(
            DSL.Owner, DSL.Caster, MinMaxDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.Projectile), GetHits(),
            TriggeredAbilityType.HypersensoryAbilities);
        // Moving and shooting have separate conditions, so an owner that can't move may still
        // shoot. The mark stands outside both.
        return DSL.If(DSL.AmountIsGreaterThanZero(tiles) & DSL.CanMove(DSL.Owner), DSL.Group(evade, DSL.Owner, GroupType.Ability_Move))
            + DSL.If(DSL.IsInRange(DSL.Owner, DSL.Caster, Constant(Const.range)), DSL.Group(shot, DSL.Owner, GroupType.Ability_Attack))
            & DSL.AddEffect(EffectType.HypersensoryAbilities_HasBeenAttacked, AbilityStateReference, DSL.Owner, DSL.Owner, DSL.One);
    }

    /// <summary>The tiles to which the owner can evade: preferably those at its shooting distance with a free view, else those next to the attacker.</summary>
    private TargetsSelector GetTiles()
    {
        var inShootingDistance = DSL.AmountIsEqual(DSL.MinDistance(DSL.ActiveTarget, DSL.Caster), Constant(Const.range));
        // Lower is better: 0 for a clear view at exactly the range, 1 for tiles next to the
        // attacker, 2 for the rest. The shuffle has to come before the sort, or it would undo this
        // order.
        var priority = DSL.ConditionalAmount(
            inShootingDistance & !DSL.IsObscured(DSL.ActiveTarget, DSL.Caster), DSL.Zero,
            DSL.ConditionalAmount(DSL.IsSurrounding(DSL.ActiveTarget, DSL.Caster, DSL.One), DSL.One, DSL.Two));
        return DSL.SortByFormula(
            DSL.Randomize(DSL.MovableTilesInRange(DSL.Owner, DSL.Tiles(DSL.Owner), DSL.One, ignoreFlags: true)), priority, ascending: true);
    }

    /// <summary>
    /// Relies on the owner's previous tile, so it has to come after the move.
    /// </summary>
    private AbilityBehaviour SpawnDecoy() => DSL.Spawn(
        DSL.Owner, DSL.First(DSL.FreeTilesOrAdjacentFreeTiles(DSL.PreviousTile(DSL.Owner), isSteppable: DSL.True), 1),
        Config.GetStringConstant(Const.unitToSpawn), new() { BehaviourBeforeTriggers = MarkAsJustSummoned() });
}
