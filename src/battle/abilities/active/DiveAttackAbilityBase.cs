/*
 * Builds one behaviour for a dive: strikes on up to three tiles in a line, then the caster's move.
 * The danger zone, the unit selector and the strikes take their tiles from the same tile selector.
 * ExecuteBehaviour goes through the tiles in order, tells each strike which enemies stand on the
 * tiles before and after it, and remembers the last tile with enemies as the reference for
 * landing.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Dives through the target and on behind it, strikes the enemies on the way, and lands behind the last of them.</summary>
public abstract class DiveAttackAbilityBase() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public int AmountOfAttackedTiles() => 3;

    public TargetsSelector GetTargetTilesSelector()
    {
        // The target can cover several tiles, so the one nearest to the caster fixes the line.
        var towards = DSL.First(DSL.SortByDistance(DSL.Tiles(DSL.Target), DSL.CasterTile), 1);
        return DSL.First(DSL.TilesBehindInLine(DSL.CasterTile, towards), AmountOfAttackedTiles());
    }

    public TargetsSelector GetTargetUnitsSelector() => DSL.Enemies(DSL.Caster, DSL.Units(GetTargetTilesSelector(), unique: true));

    public override OrderedSet<IEntity> GetPossibleAdditionalTargetTilesForDangerZone(
        IEntity caster, IEntity? casterTile, OrderedSet<IEntity> targetTiles) => GetTilesOnTheWay(GetTargetTilesSelector, caster, casterTile, targetTiles);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The last entry serves for the remaining tiles: with damages 10 and 6, the three tiles
        // get 10, 6 and 6. The array needs at least one entry.
        var damages = Config.GetVariableArrayForLevel(Var.dmg, abilityState)!;
        var tiles = GetTargetTilesSelector();
        var (strikes, previous, last) = (DSL.Nothing(), DSL.None(), DSL.Target);
        for (int i = 0; i < AmountOfAttackedTiles(); i++)
        {
            var enemies = DSL.Cache(EnemiesOn(tiles, i));
            // Tiles beyond the last configured damage use that damage, too.
            strikes &= StrikeTile(enemies, previous, EnemiesOn(tiles, i + 1), DSL.Direct(damages[Math.Min(i, damages.Count - 1)]));
            // Counted while the behaviour is built, before a strike runs, so enemies that die
            // still decide where the caster lands. Without enemies the target stays the reference.
            if (enemies.Count(entities) > 0) last = DSL.AtIndex(tiles, i);
            previous = enemies;
        }
        Execute(strikes + GetMovementBehavior(last), entities);
    }

    private TargetsSelector EnemiesOn(TargetsSelector tiles, int index) =>
        DSL.Enemies(DSL.Caster, DSL.Units(DSL.AtIndex(tiles, index), unique: false, UnitSelectionType.Any), UnitSelectionType.Any);

    // Strikes the enemies on a tile. A unit that stands on two tiles in a row is attacked once, with two strikes.
    private AbilityBehaviour StrikeTile(TargetsSelector enemies, TargetsSelector previous, TargetsSelector next, IAmountFormula damage)
    {
        var source = new AttackBehaviourOptions { SourceAbility = AbilityType };
        // For a unit on tiles 0 and 1, tile 0 starts the attack, tile 1 finishes it, and both deal
        // damage.
        return DSL.If(
            DSL.AmountIsGreaterThanZero(enemies),
            DSL.If(!DSL.AreEqual(enemies, previous), DSL.StartAttack(DSL.Caster, enemies, source))
            & DSL.AbilityDamage(DSL.Caster, enemies, damage, DSL.Direct(GetDamageProfile()), DSL.Direct(GetHits()), AbilityType)
            & DSL.If(!DSL.AreEqual(enemies, next), DSL.FinishAttack(DSL.Caster, enemies, source)));
    }

    private AbilityBehaviour GetMovementBehavior(TargetsSelector reference)
    {
        var behind = DSL.CanAddUnit(DSL.TileBehindTargetFromSourceDirection(reference, DSL.Owner));
        // Fallback for a blocked tile behind. The caster's own tiles join the candidates, so
        // staying put remains possible.
        var anywhere = DSL.Randomize(DSL.CanAddUnit(DSL.AllTiles())) + DSL.Tiles(DSL.Caster);
        return DSL.If(
            behind, DSL.MoveUnit(DSL.Caster, behind), DSL.MoveUnit(DSL.Caster, DSL.First(DSL.SortByDistance(anywhere, reference), 1)));
    }
}
