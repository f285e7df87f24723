/*
 * Checks how effects and abilities of tiles change movement, defence, health and cover, and when
 * they end. Tests write the configuration and the special tiles first, then add units and, in
 * nearly every case, start the battle before they lay effects on tiles or units. After that they
 * move, push or strike units or end turns, and read the result from the units and tiles. Movement
 * is judged by asking which tiles a unit could reach, so such a check leaves the board as it is.
 */
namespace KalnBattle.Tests;

/// <summary>What tiles do to those who stand on them or want to go there.</summary>
public class TerrainTests
{
    private readonly Battle _battle = new();

    private DSLFactory DSL => _battle.DSL;

    /// <summary>
    /// Runs the movement query with the unit as caster and looks for the tile in the result; the
    /// unit itself stays where it is.
    /// </summary>
    private bool CanGo(Piece unit, int column, int row) =>
        DSL.MovableTilesInRange(DSL.Caster, DSL.CasterTiles).Select(new(caster: unit.Entity)).Contains(_battle.Tile(column, row));

    /// <summary>
    /// Enters the same number twice, among the ordinary abilities and among those of the
    /// environment, each time in a configuration object of its own.
    /// </summary>
    private void Configure(TriggeredAbilityType type, AbilityConstantType constant, int value)
    {
        _battle.Configuration.Abilities.Add(type, new(constant, value));
        _battle.Configuration.Abilities.AddEnvironmentAbility(type, new(constant, value));
    }

    /// <summary>Gives one tile an ability.</summary>
    private void Build(int column, int row, TriggeredAbilityType ability)
    {
        // The id is fixed, so a test calls this once and gives further tiles of the same kind the
        // id directly, as the bush tests do. The board is indexed by column first, then by row.
        _battle.Configuration.Tiles.Add(new("Special", [ability], WalkableType.Walkable, []));
        _battle.Configuration.Board.Tiles[column].Tile[row].TileId = "Special";
    }

    /// <summary>
    /// A trait helps against some terrain and not against other: Mounted passes fire but not vines,
    /// Unstoppable passes ice but not the blocker of broken ice. The tile checked lies beyond the
    /// terrain, so false does not tell whether the terrain itself can be entered.
    /// </summary>
    [Theory]
    [InlineData(EffectType.Fire, null, false)]
    [InlineData(EffectType.Fire, UnitTrait.Mounted, true)]
    [InlineData(EffectType.Ice, null, false)]
    [InlineData(EffectType.Ice, UnitTrait.Unstoppable, true)]
    [InlineData(EffectType.Darkness, UnitTrait.Vehicle, false)]
    [InlineData(EffectType.Darkness, UnitTrait.NightVision, true)]
    [InlineData(EffectType.Vines, UnitTrait.Mounted, false)]
    [InlineData(EffectType.Vines, UnitTrait.Immune, true)]
    [InlineData(EffectType.BlockEnteringUnits, null, false)]
    [InlineData(EffectType.BrokenIceBlocker, UnitTrait.Unstoppable, false)]
    public void SomeTerrainStopsUnits(EffectType terrain, UnitTrait? trait, bool passes)
    {
        // A missing trait becomes an empty list, so the unit is then a plain one.
        var unit = _battle.Add(Battle.You, 4, 4, configuration => configuration.Traits.AddRange(trait is { } given ? [given] : []));
        var beyond = (Column: 4, Row: 1);
        _battle.Start();
        // Shows that the way is open at first; a later false can then only come from the terrain.
        Assert.True(CanGo(unit, beyond.Column, beyond.Row));
        // Movement 3 leads to (4, 1) only through these.
        _battle.AddEffect(_battle.Tile(4, 3), terrain, turns: 5);
        Assert.Equal(passes, CanGo(unit, beyond.Column, beyond.Row));
    }

    /// <summary>
    /// The guard at (3, 4) touches (4, 4) and (4, 3). The enemy may enter (4, 4) after two steps
    /// but must stop there, though a third step would reach (4, 3). The friend walks three steps
    /// through the same tiles unhindered.
    /// </summary>
    [Fact]
    public void APolearmStopsOnlyEnemies()
    {
        // Both pass the guard on their way.
        var guard = _battle.Add(Battle.Foe, 3, 4);
        var enemy = _battle.Add(Battle.You, 4, 6);
        var friend = _battle.Add(Battle.Foe, 4, 1);
        _battle.Start();
        _battle.AddEffect(guard.Entity, EffectType.Polearm_ZoneOfControl);
        Assert.Equal((true, false), (CanGo(enemy, 4, 4), CanGo(enemy, 4, 3)));
        Assert.True(CanGo(friend, 4, 4));
    }

    [Fact]
    public void WhoIsPushedAgainstTheEdgeIsHurtOnce()
    {
        _battle.Configuration.Damage.KnockbackPercentage = 15;
        var victim = _battle.Add(Battle.You, 4, Battle.Size - 1);
        var pusher = _battle.Add(Battle.Foe, 4, Battle.Size - 2);
        _battle.Start();
        // The direction runs from the pusher to the victim in the last row, so the push leads off
        // the board.
        var away = DSL.VectorFromAdjacentTo(DSL.Get(pusher.Entity), DSL.Get(victim.Entity));
        _battle.Run(DSL.DisplaceUnitInAdjacentDirection(DSL.Get(pusher.Entity), DSL.Get(victim.Entity), away), pusher);
        // 15 percent of 100 is taken once; a second charge would leave 70.
        Assert.Equal(100 - 15, victim.Health);
    }

    [Fact]
    public void AWebHoldsAndWeakensUntilItsVictimIsTakenAway()
    {
        Configure(TriggeredAbilityType.SpiderWebDefenseBonus, AbilityConstantType.DefenseBonus, -20);
        var victim = _battle.Add(Battle.You, 4, 4, unit => unit.Affinity = UnitAffinity.Red);
        _battle.Start();
        _battle.AddEffect(_battle.Tile(4, 4), EffectType.SpiderWeb, turns: 5);
        // In the web one step is still possible, two are not.
        Assert.Equal((true, false), (CanGo(victim, 4, 3), CanGo(victim, 4, 2)));
        Assert.Equal(100 - 20, victim.Stat(StatType.Defense));

        // Nobody ends a turn here, so the web, laid for 5 turns, goes because its victim has left
        // and not because its time is up. Knockback damage is off, as this is about the web alone.
        _battle.Run(DSL.DisplaceUnit(DSL.Owner, DSL.Owner, DSL.Get(_battle.Tile(4, 6)), knockbackDamage: false), victim);
        Assert.Empty(_battle.Tile(4, 4).GetComponent<EffectsOwnedComponent>().ActiveEffectIds);
        Assert.Equal(100, victim.Stat(StatType.Defense));
        // From (4, 6) this takes two steps, one more than the web allowed.
        Assert.True(CanGo(victim, 4, 4));
    }

    /// <summary>
    /// The effect comes when the turn of the unit's own side begins. Ending your turn starts the
    /// foe's, so just the enemy drops to 90. Ending the foe's turn starts yours: the caught unit
    /// loses 10, the patient gains 20, the immune one keeps 100, and the enemy is not hurt again.
    /// </summary>
    [Fact]
    public void VinesHurtAndPostsHealWhoeverBeginsATurnThere()
    {
        Configure(TriggeredAbilityType.VinesTileDamage, AbilityConstantType.hpPct, 10);
        Configure(TriggeredAbilityType.FirstAidHeal, AbilityConstantType.HealPercentage, 20);
        Build(6, 4, TriggeredAbilityType.FirstAidHeal);
        var caught = _battle.Add(Battle.You, 4, 4);
        var immune = _battle.Add(Battle.You, 2, 4, unit => unit.Traits.Add(UnitTrait.Immune));
        var patient = _battle.Add(Battle.You, 6, 4, unit => unit.RemainingHealth = 50);
        var enemy = _battle.Add(Battle.Foe, 4, 8);
        _battle.Start();
        // Read after the start, so that anything the start does to the patient's health stays out
        // of the comparison. The later gain of 20 is a share of the full 100, not of what is left.
        var healthAtStart = patient.Health;
        foreach (var unit in new[] { caught, immune, enemy }) _battle.AddEffect(unit.Entity.GetMainTile(_battle.State)!, EffectType.Vines, turns: 9);
        Assert.Equal((false, true), (caught.Entity.CanMove(), immune.Entity.CanMove()));

        _battle.EndTurn(Battle.You);
        Assert.Equal((100, healthAtStart, 90), (caught.Health, patient.Health, enemy.Health));
        _battle.EndTurn(Battle.Foe);
        Assert.Equal((90, 100, healthAtStart + 20, 90), (caught.Health, immune.Health, patient.Health, enemy.Health));
    }

    /// <summary>Some lay them anew each turn.</summary>
    [Fact]
    public void VinesThatAreRenewedGoOnHoldingAndHurting()
    {
        // New vines are laid each round while the earlier ones, made for 3 turns, may still last.
        // The loss must stay at 10 a round, giving 90, 80 and 70, so layers do not add up.
        Configure(TriggeredAbilityType.VinesTileDamage, AbilityConstantType.hpPct, 10);
        var caught = _battle.Add(Battle.You, 4, 4);
        _battle.Add(Battle.Foe, 4, 8);
        _battle.Start();
        for (int round = 1; round <= 3; round++)
        {
            _battle.AddEffect(_battle.Tile(4, 4), EffectType.Vines, turns: 3);
            _battle.EndTurn(Battle.You);
            _battle.EndTurn(Battle.Foe);
            Assert.Equal((100 - 10 * round, false), (caught.Health, caught.Entity.CanMove()));
        }
    }

    /// <summary>
    /// The tile counts as walkable while the unit stands on it and is closed afterwards, whichever
    /// way the unit goes. The strike of 200 is far above its 100 health, and the unit at (0, 0)
    /// leaves its side with a survivor.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void IceBreaksBehindAUnitThatLeavesOrDies(bool dies)
    {
        Build(4, 4, TriggeredAbilityType.BrokenIce);
        var unit = _battle.Add(Battle.You, 4, 4);
        var enemy = _battle.Add(Battle.Foe, 8, 8);
        _battle.Add(Battle.You, 0, 0);
        _battle.Start();
        Assert.True(_battle.Tile(4, 4).IsWalkable());
        if (dies) _battle.Strike(enemy, unit, 200);
        else _battle.Move(unit, 4, 5);
        Assert.False(_battle.Tile(4, 4).IsWalkable());
    }

    /// <summary>
    /// Here the victim does not leave the tile by moving; its death alone has to remove the web.
    /// </summary>
    [Fact]
    public void AWebTearsWhenItsVictimDies()
    {
        Configure(TriggeredAbilityType.SpiderWebDefenseBonus, AbilityConstantType.DefenseBonus, -20);
        var victim = _battle.Add(Battle.You, 4, 4, unit => unit.Affinity = UnitAffinity.Red);
        var enemy = _battle.Add(Battle.Foe, 8, 8);
        _battle.Add(Battle.You, 0, 0);
        _battle.Start();
        _battle.AddEffect(_battle.Tile(4, 4), EffectType.SpiderWeb, turns: 5);
        _battle.Strike(enemy, victim, 200);
        Assert.Empty(_battle.Tile(4, 4).GetComponent<EffectsOwnedComponent>().ActiveEffectIds);
    }

    [Fact]
    public void CamouflageEndsOutsideTheBush()
    {
        Configure(TriggeredAbilityType.DryBushDefenseBonus, AbilityConstantType.DefenseBonus, -20);
        Build(4, 4, TriggeredAbilityType.DryBushDefenseBonus);
        // Makes a second bush beside the first, so that the first move goes from bush to bush and
        // keeps the camouflage. The next one ends on plain ground, and there the unit must be left
        // with no active effect at all.
        _battle.Configuration.Board.Tiles[4].Tile[3].TileId = "Special";
        var unit = _battle.Add(Battle.You, 4, 4);
        _battle.Start();
        _battle.AddEffect(unit.Entity, EffectType.Camouflage_DmgReduction, turns: 9);
        _battle.Move(unit, 4, 3);
        Assert.True(unit.Has(EffectType.Camouflage_DmgReduction));
        _battle.Move(unit, 4, 2);
        Assert.Empty(unit.Entity.GetComponent<EffectsOwnedComponent>().ActiveEffectIds);
    }

    /// <summary>
    /// The cover must end in the same way after a walk and after a push. The soldier leaves before
    /// the rider comes, because both use the same tile. Light cover passes over mounted units,
    /// while a trench does affect them.
    /// </summary>
    [Theory, InlineData(false), InlineData(true)]
    public void CoverShieldsSmallUnitsWhileTheyStayInIt(bool isPushedOut)
    {
        Configure(TriggeredAbilityType.LightCover, AbilityConstantType.hitsReduction, 1);
        Build(4, 4, TriggeredAbilityType.LightCover);
        var soldier = _battle.Add(Battle.You, 4, 3);
        var rider = _battle.Add(Battle.You, 4, 6, unit => unit.Traits.Add(UnitTrait.Mounted));
        _battle.Start();
        _battle.Move(soldier, 4, 4);
        Assert.True(soldier.Has(EffectType.LightCover));
        if (isPushedOut) _battle.Run(DSL.DisplaceUnit(DSL.Owner, DSL.Owner, DSL.Get(_battle.Tile(4, 2)), knockbackDamage: false), soldier);
        else _battle.Move(soldier, 4, 2);
        Assert.False(soldier.Has(EffectType.LightCover));
        _battle.Move(rider, 4, 4);
        Assert.False(rider.Has(EffectType.LightCover));
        Assert.Equal((false, true), (LightCoverAbility.IsUnitAffected([UnitTrait.Mounted]), TrenchAbility.IsUnitAffected([UnitTrait.Mounted])));
    }

    /// <summary>
    /// With a probability of 100 the outcome is fixed. Of the tiles checked, (4, 5) is a bush next
    /// to the fire and burns, (4, 3) is next to it but no bush, and (4, 7) is a bush but too far
    /// away.
    /// </summary>
    [Fact]
    public void FireSpreadsFromBushToBush()
    {
        Configure(TriggeredAbilityType.DryBushFireSpread, AbilityConstantType.spreadProbability, 100);
        Build(4, 4, TriggeredAbilityType.DryBushFireSpread);
        foreach (var (column, row) in new[] { (4, 5), (4, 7) }) _battle.Configuration.Board.Tiles[column].Tile[row].TileId = "Special";
        _battle.Add(Battle.You, 0, 0);
        _battle.Add(Battle.Foe, 8, 8);
        _battle.Start();
        _battle.AddEffect(_battle.Tile(4, 4), EffectType.Fire, turns: 9);
        _battle.EndTurn(Battle.You);
        Assert.Equal((true, false, false), (Burns(4, 5), Burns(4, 3), Burns(4, 7)));

        bool Burns(int column, int row) => _battle.Tile(column, row).HasOneOfEffects(_battle.Runner.EffectsQuery, [EffectType.Fire], onlyActive: false);
    }

    /// <summary>
    /// The plain strike comes first, because a trace left by the other one would hide whether it
    /// leaves any. Both hit the same target, and the trace is looked for on the tile under it, not
    /// under the attacker.
    /// </summary>
    [Theory]
    [InlineData(DamageTrait.OnFire, EffectType.Fire)]
    [InlineData(DamageTrait.OnToxic, EffectType.Contaminated)]
    public void SomeDamageLeavesTracesOnTheGround(DamageTrait trait, EffectType trace)
    {
        _battle.Configuration.Damage.DamageProfiles.Add(DamageProfileType.Flame, new(DamageProfileType.Flame, 0, [trait]));
        Configure(TriggeredAbilityType.OnToxicDamageAbility, AbilityConstantType.chance, 100);
        var unit = _battle.Add(Battle.You, 4, 4);
        var enemy = _battle.Add(Battle.Foe, 4, 5);
        _battle.Strike(unit, enemy, 10);
        Assert.False(HasTrace());
        _battle.Strike(unit, enemy, 10, profile: DamageProfileType.Flame);
        Assert.True(HasTrace());

        bool HasTrace() => _battle.Tile(4, 5).HasOneOfEffects(_battle.Runner.EffectsQuery, [trace], onlyActive: false);
    }
}
