namespace KalnBattle;

/// <summary>
/// At the end of the owner's turn, spawns drones in the front rows and contaminates a whole row: the one with the most enemies if the owner stands on a contaminated tile, else its own.
/// </summary>
public sealed class RadZoneCorps_EndTurnAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnEnd) & DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // Tiles with a steppable enemy come first, tiles with a steppable friend last.
        var order = DSL.ConditionalAmount(
            DSL.HasTrait(DSL.ActiveTarget, UnitTrait.Steppable), DSL.ConditionalAmount(DSL.AreEnemies(DSL.Owner, DSL.ActiveTarget), 0, 2), DSL.One);
        var tiles = DSL.First(
            DSL.SortByRow(DSL.CanAddUnit(DSL.AllTiles()), sameColumnIsRandom: true, order), Variable(Var.nrOfSummons, abilityState));
        var row = DSL.ConditionalAmount(
            DSL.HasEffect(DSL.MainTileOfUnits(DSL.Owner), EffectType.Contaminated), DSL.RowWithMostUnits(DSL.Owner, onlyEnemies: true),
            DSL.UnitRow(DSL.Owner));
        return DSL.Spawn(DSL.Owner, tiles, Config.GetStringConstant(Const.unitId), SummonOptions(abilityState))
            + DSL.AddEffect(EffectType.Contaminated, AbilityStateReference, DSL.Walkable(DSL.TilesAtRow(DSL.AllTiles(), row)));
    }
}

/// <summary>Damages all enemies with lowered armour.</summary>
public sealed class RadZoneCorps_StartTurnAbility : BaseTriggeredAbility
{
    public override AbilityPriority Priority => AbilityPriority.Late;

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var enemies = DSL.NonSteppableOrObjectUnits(DSL.Enemies(DSL.Owner, DSL.AllAliveUnits()));
        return DSL.AttackWithAttackDamage(
            DSL.Owner, DSL.Filter(enemies, DSL.HasNegativeModifier(DSL.ActiveTarget, StatType.FixedArmor)), MinMaxDamage(abilityState),
            GetDamageProfileOrDefault(DamageProfileType.Toxic), GetHits(), TriggeredAbilityType.RadZoneCorps);
    }
}
