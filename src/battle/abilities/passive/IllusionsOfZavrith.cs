namespace KalnBattle;

/// <summary>Spawns copies of the enemy's heroes and machine at the start of the match, which fight for the owner and are bonded to it.</summary>
public sealed class IllusionsOfZavrithAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.MatchStart);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        const UnitSelectionType alive = UnitSelectionType.OnlyAlive;
        var heroes = DSL.Enemies(DSL.Owner, DSL.HeroUnits(DSL.AllUnits(), alive), alive);
        var tiles = DSL.CanAddUnit(DSL.SpawnPointTilesOfPlayer(DSL.Player(TeamId.Team2_DefaultEnemy)));
        var bond = DSL.AddBondEffect(EffectType.IllusionsOfZavrith_SourceTakeDamage, AbilityStateReference, DSL.Owner, DSL.Target, DSL.Owner);
        var protection = DSL.AddEffect(EffectType.IllusionsOfZavrith_DamageReduction, AbilityStateReference, DSL.Owner);
        return DSL.Foreach(
                heroes, DSL.If(tiles, DSL.Clone(DSL.Owner, DSL.ActiveTarget, DSL.PickRandomly(tiles, 1), new() { Behaviour = bond })))
            + DSL.CloneMachine(DSL.Owner, DSL.EnemyMachine(DSL.Owner)) + protection + protection;
    }
}
