/*
 * Builds one hit for each tile of a line that leads from the caster through the target, and joins
 * the hits into one behaviour. The same tile selector feeds the danger zone, so the preview and
 * the hits cover the same line.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Hits the enemies on a line of tiles. Each tile has its own damage.</summary>
public sealed class Kaln_StoopingFalconAbility() : ADeprecatedActiveAbility(
    TargetingOptions.NormalAttackTileOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// A range constant of 2 gives three tiles.
    /// </summary>
    public int AmountOfAttackedUnits() => Config.GetNumberConstant(Const.range) + 1;
    public TargetsSelector GetTargetTilesSelector() => DSL.First(DSL.TilesBehindInLine(DSL.CasterTile, DSL.Target), AmountOfAttackedUnits());
    public TargetsSelector GetTargetUnitsSelector() => EnemiesOn(GetTargetTilesSelector());

    /// <summary>
    /// One use is the limit, whatever else would allow a second.
    /// </summary>
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;

    public override OrderedSet<IEntity> GetPossibleAdditionalTargetTilesForDangerZone(IEntity caster, IEntity? casterTile, OrderedSet<IEntity> targetTiles) =>
        GetTilesOnTheWay(GetTargetTilesSelector, caster, casterTile, targetTiles);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var damages = Config.GetVariableArrayForLevel(Var.dmg, abilityState)!;
        var line = GetTargetTilesSelector();
        var strikes = DSL.Nothing();
        // Tiles beyond the end of the damage list take its last value: damages 5 and 3 on three
        // tiles give 5, 3, 3. The list needs at least one entry. A large unit is hit once for each
        // tile of the line it stands on.
        for (int i = 0; i < AmountOfAttackedUnits(); i++) strikes &= Hit(EnemiesOn(DSL.AtIndex(line, i)), DSL.Direct(damages[Math.Min(i, damages.Count - 1)]));
        return strikes;
    }

    private TargetsSelector EnemiesOn(TargetsSelector tiles) => DSL.Enemies(DSL.Caster, DSL.Units(tiles, unique: false));
}
