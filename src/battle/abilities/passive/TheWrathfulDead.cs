/*
 * Brings in units at the start of the owner's turn and makes the owner pay in health for each
 * friend lost. The two abilities work independently.
 */
namespace KalnBattle;

/// <summary>Spawns units in every turn, preferably not next to enemy heroes.</summary>
public sealed class TheWrathfulDeadAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // ActiveTarget is the tile being scored, so this is worked out anew for each candidate.
        var heroesBeside = DSL.HeroUnits(DSL.AdjacentEnemies(DSL.Owner, DSL.ActiveTarget, unique: true));
        // Tiles beside an enemy hero score -1 and others 1, and higher scores come first. This is
        // a preference and no ban: for 3 summons and only two tiles with score 1, the third unit
        // lands beside a hero. Shuffling first varies the choice among equals.
        var tiles = DSL.SortByFormula(
            DSL.CanAddUnit(DSL.Randomize(DSL.AllTiles())), DSL.ConditionalAmount(DSL.AmountIsGreaterThanZero(heroesBeside), -1, 1));
        return DSL.Spawn(DSL.Owner, DSL.First(tiles, Constant(Const.nrOfSummons)), Config.GetStringConstant(Const.unitId), SummonOptions(abilityState));
    }
}

/// <summary>Damages the owner when a unit of its side dies.</summary>
public sealed class TheWrathfulDeadAbility_Overkill : BaseTriggeredAbility
{
    /// <summary>
    /// Sides are compared by original team, so a unit that changed sides still counts for the one
    /// it began on.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false) & !DSL.OwnerIsTarget
        & DSL.AreFriends(DSL.Owner, DSL.Target, UnitTeamSelectionType.ByOriginalTeam);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // Any lets the health of the dead unit be read. With 200 maximum health and a healthPct of
        // 10, the owner takes 20.
        var health = DSL.StatAmount(DSL.Target, StatType.Health, StatPart.Maximum, selectionType: UnitSelectionType.Any);
        return DSL.DirectDamage(DSL.Owner, DSL.Owner, DSL.PercentageOf(health, Constant(Const.healthPct)), AbilityType)
            & DSL.Inform(TagKey.Custom_Unit_Id, DSL.Target);
    }
}
