namespace KalnBattle;

/// <summary>Spawns units in a random corner of the board at the end of each of the owner's turns, but not in the corner of the turn before.</summary>
public sealed class VuzarAzevEzaduZadirEraRurezAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnEnd) & DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var tiles = DSL.Cache(
            DSL.VuzarAzevEzaduZadirEraRurezSelector(
                DSL.CornerTiles(DSL.AllTiles()), unoccupiedOnly: true, EffectType.VuzarAzevEzaduZadirEraRurez_Cooldown),
            matchAbilityEntities: false);
        return DSL.Spawn(DSL.Owner, tiles, Config.GetStringConstant(Const.unitId), SummonOptions(abilityState))
            & DSL.AddEffect(
                EffectType.VuzarAzevEzaduZadirEraRurez_Cooldown, AbilityStateReference, DSL.Owner, tiles, DSL.Sum(DSL.TurnsFromRounds(1), DSL.One));
    }
}
