/*
 * Checks operations that change who holds something: a possessed unit, a unit that flees, a
 * territory tile and the victory points that come with it. Some operations are made and executed
 * directly, others are named with Run and called through the processor, so that they can also call
 * each other. Several tests compare the whole log, which makes the order of steps inside an
 * operation part of what is tested. Repeated calls show what happens when there is nothing left to
 * change.
 */
using KalnCore;

namespace KalnBattle.Tests;

public class OwnershipTests
{
    private readonly MatchBench _bench = new();

    [Fact]
    public void APossessedUnitObeysUntilItIsGivenBack()
    {
        var effect = Fake.Of<IEffect>(out var effectStub);
        var kept = Fake.Of<IEffect>(out var keptStub);
        keptStub["get_KeepOnChangeOwner"] = _ => true;
        // Fire gets the effect without an answer for KeepOnChangeOwner, and any other type the one
        // that says true. So of the two effects put on the unit, the Fire one alone is removed
        // when the owner changes.
        _bench.Effects["GetEffect"] = args => (EffectType)args[0]! == EffectType.Fire ? effect : kept;
        var (own, enemy) = (_bench.Unit(_bench.Human, "00"), _bench.Unit(_bench.Computer, "10"));
        foreach (var type in new[] { EffectType.Fire, EffectType.Cursed })
        {
            var entity = Blueprints.Effect((EntityId)_bench.State.GetMatch().NextId());
            entity.GetComponent<EffectComponent>().EffectType = type;
            enemy.GetComponent<EffectsOwnedComponent>().ActiveEffectIds.Add(entity.Id);
            _bench.State.Add(entity);
        }
        // RemoveEffect is only noted, so the id stays in the unit's list.
        _bench.Note("RemoveEffect", "InvalidateCaches");
        var fire = (int)enemy.GetComponent<EffectsOwnedComponent>().ActiveEffectIds[0];

        var change = _bench.Make<ChangeUnitOwnerOperation>();
        change.Execute(enemy, own);
        // The unit already obeys the human, so this second call logs an error and changes nothing.
        // The same goes for the second reset below, which brings the errors to two.
        change.Execute(enemy, own);
        Assert.Single(_bench.Errors);
        Assert.Equal([own.Id, enemy.Id], _bench.Human.GetComponent<PlayerComponent>().CurrentlyOwnedUnitIds);
        Assert.Empty(_bench.Computer.GetComponent<PlayerComponent>().CurrentlyOwnedUnitIds);
        // UnitIds still names the computer's unit while it is possessed; what moves between the
        // players is CurrentlyOwnedUnitIds.
        Assert.Equal([enemy.Id], _bench.Computer.GetComponent<PlayerComponent>().UnitIds);

        var reset = _bench.Make<ResetUnitOwnerOperation>();
        reset.Execute(enemy);
        reset.Execute(enemy);
        Assert.Equal(2, _bench.Errors.Count);
        Assert.Equal([own.Id], _bench.Human.GetComponent<PlayerComponent>().CurrentlyOwnedUnitIds);
        Assert.Equal([enemy.Id], _bench.Computer.GetComponent<PlayerComponent>().CurrentlyOwnedUnitIds);
        // The effect goes before the caches are invalidated, and the event comes last. Giving the
        // unit back removes no effect, and the two refused calls leave no line.
        Assert.Equal(
            $"""
            RemoveEffect({fire})
            InvalidateCaches()
            ChangeUnitOwner {(int)enemy.Id} Unit_Owner_Id={(int)_bench.Human.Id}
            InvalidateCaches()
            ChangeUnitOwner {(int)enemy.Id} Unit_Owner_Id={(int)_bench.Computer.Id}
            """, _bench.TakeLog());
    }

    [Fact]
    public void AUnitThatFleesIsDefeated()
    {
        var (hunter, unit) = (_bench.Unit(_bench.Human, "00"), _bench.Unit(_bench.Computer, "10"));
        // These two answers make it a ranged attack outside melee, which is why
        // UnitsDefeatedInRange rises and UnitsDefeatedInMelee stays at 0.
        _bench.Query["IsRangedAttack"] = _ => true;
        _bench.Query["AreUnitsInMelee"] = _ => false;
        _bench.Note("AddScore", "UnregisterEntityFromTriggers");
        var flee = _bench.Make<FleeOperation>();
        flee.Execute(unit, hunter, unit, null, null, DamageProfileType.Flame);
        Assert.True(unit.HasFled());
        Assert.Equal(hunter, unit.GetFleeTriggerer(_bench.State));
        var component = hunter.GetComponent<UnitComponent>();
        Assert.Equal((1, 1, 1, 0), (component.UnitsDefeatedInRange, component.TotalUnitsMadeFlee, component.TotalUnitsMadeFleeByRangedAttacks, component.UnitsDefeatedInMelee));
        // Only the text up to the first blank is compared, so ids and tags do not matter except in
        // the last entry, which has no blank. The score comes before the unit is removed, and the
        // unit's triggers are unregistered after the last of them has been raised.
        Assert.Equal(
            ["!PreUnitFled", "UnitFled", "AddScore(FleeScoreEvent", "RemoveUnitFromTiles", "RemoveUnit", "!UnitRemoved", "!UnitFled", "!UnitDefeated", $"UnregisterEntityFromTriggers({(int)unit.Id})"],
            _bench.Log.Select(entry => entry.Split(' ')[0]));

        // The handler marks the unit as dead during PreUnitFled. The operation then stops, so
        // neither the event nor a score follows the trigger.
        _bench.OnTrigger = (trigger, _) => hunter.GetComponent<UnitFlagsComponent>().Add(UnitFlag.Dead);
        _bench.TakeLog();
        flee.Execute(hunter, null, null, null, null, null);
        Assert.Equal("!PreUnitFled", _bench.TakeLog());
    }

    [Fact]
    public void HeroesTakeTerritoryForVictoryPoints()
    {
        // A capture passes its points on through the processor, so the members for victory points
        // have to run as well for their lines to appear.
        _bench.Run("ProcessVictoryPointEvent", "AddVictoryPoints", "RemoveVictoryPoints", "VerifyTerritoryCapture");
        _bench.Configuration.Victory.VictoryPointSources[VictoryPointSourceType.OwnTerritoryTile] = PointsPerTrigger.Two;
        var tile = _bench.Board[1, 1];
        tile.GetComponent<TileComponent>().IsTerritoryTile = true;
        _bench.Unit(_bench.Human, "11");
        // A unit without the Hero trait takes no territory, even alone on the tile.
        _bench.Processor.VerifyTerritoryCapture(tile);
        Assert.Empty(_bench.Log);

        var (human, computer) = ((int)_bench.Human.Id, (int)_bench.Computer.Id);
        _bench.Unit(_bench.Human, "11", UnitTrait.Hero);
        _bench.Processor.VerifyTerritoryCapture(tile);
        // The tile already belongs to the human, so this second call adds nothing to the log.
        _bench.Processor.VerifyTerritoryCapture(tile);
        _bench.Unit(_bench.Computer, "11", UnitTrait.Hero);
        _bench.Processor.VerifyTerritoryCapture(tile);
        // The human first gains 2 points for the tile. When the computer's hero takes it, the
        // human's points go back to 0 before the computer gets its 2.
        Assert.Equal(
            $"""
            !TerritoryCaptured
            TerritoryCapture {(int)tile.Id} Player_Id=1 Team_Index=1
            AddVictoryPoints {human} Player_Id=1 VictoryPointAmount=2
            !TerritoryCaptured
            TerritoryCapture {(int)tile.Id} Player_Id=2 Team_Index=2
            RemoveVictoryPoints {human} Player_Id=1 VictoryPointAmount=0
            AddVictoryPoints {computer} Player_Id=2 VictoryPointAmount=2
            """, _bench.TakeLog());
    }

    /// <summary>
    /// The numbers are the points of the human, the added player and the computer. With a goal of 5
    /// the human goes from 0 to 3 to 6, and the third gain is refused: points are not cut to the
    /// goal, but nothing is added once it is reached. The added player still gains 3 afterwards if
    /// the loss condition is set, the computer in neither case.
    /// </summary>
    [Theory]
    [InlineData(true, "6 3 0")]
    [InlineData(false, "6 0 0")]
    public void VictoryPointsStopAtTheGoal(bool severalLosers, string expected)
    {
        _bench.Run("ProcessVictoryPointEvent", "AddVictoryPoints");
        var victory = _bench.Configuration.Victory;
        if (severalLosers) victory.LossConditions.Add(LossConditionType.PlayersHasNoMainUnitsLeft);
        victory.VictoryConditions[VictoryConditionType.VictoryPoints] = AmountNeeded.Five;
        var other = _bench.AddPlayer(PlayerType.Network, TeamId.Team3);
        for (var i = 0; i < 3; i++) _bench.Processor.AddVictoryPoints(_bench.Human.Id, VictoryPointSourceType.KillEnemyHero, 3);
        foreach (var player in new[] { other, _bench.Computer }) _bench.Processor.AddVictoryPoints(player.Id, VictoryPointSourceType.KillEnemyHero, 3);
        Assert.Equal(expected, string.Join(' ', new[] { _bench.Human, other, _bench.Computer }.Select(player => player.GetComponent<PlayerComponent>().GetTotalVictoryPoints())));
    }

    [Fact]
    public void AHerosEnemiesGainByItsDeathWhoeverKilledIt()
    {
        _bench.Run("ProcessVictoryPointEvent", "AddVictoryPoints");
        _bench.Configuration.Victory.VictoryPointSources[VictoryPointSourceType.KillEnemyHero] = PointsPerTrigger.One;
        var (hero, friend) = (_bench.Unit(_bench.Human, "00", UnitTrait.Hero), _bench.Unit(_bench.Human, "10"));
        // A hero's death without a killer gives no points, and neither does the death of a unit
        // that is no hero. In the last event the killer is the hero's own comrade, and the
        // computer still gets the point.
        _bench.Processor.ProcessVictoryPointEvent(new UnitKilledVictoryPointEvent(hero, null));
        _bench.Processor.ProcessVictoryPointEvent(new UnitKilledVictoryPointEvent(friend, hero));
        Assert.Empty(_bench.Log);
        _bench.Processor.ProcessVictoryPointEvent(new UnitKilledVictoryPointEvent(hero, friend));
        Assert.Equal(1, _bench.Computer.GetComponent<PlayerComponent>().GetTotalVictoryPoints());
    }
}
