namespace KalnBattle.Tests;

/// <summary>What players are shown of the enemies' reach, so that they can keep out of it.</summary>
public class ZoneOfTerrorTests
{
    /// <summary>Nobody has to stand there yet for it to be known that they would be struck.</summary>
    [Theory]
    [InlineData(ActiveAbilityType.TournamentCharge, "4/8")]
    [InlineData(ActiveAbilityType.UnstoppableMomentumReworked, "4/8")]
    [InlineData(ActiveAbilityType.Brem_StoopingFalcon, "4/4")]
    [InlineData(ActiveAbilityType.Kaln_StoopingFalcon, "4/5")]
    [InlineData(ActiveAbilityType.BarrelOfBrew, "4/4")]
    [InlineData(ActiveAbilityType.RammingSpeed, "4/3")]
    [InlineData(ActiveAbilityType.BlackRage, "4/4")]
    [InlineData(ActiveAbilityType.Hurrok, "4/4")]
    public void ChargesReachAsFarAsTheyRun(ActiveAbilityType ability, string farthest)
    {
        var (_, reach) = FindReach(ability);
        Assert.Contains(farthest, reach.Select(tile => $"{tile.GetCoordinates().Column}/{tile.GetCoordinates().Row}"));
    }

    /// <summary>Who charges has not moved before, so the two ways do not add up.</summary>
    [Theory]
    [InlineData(ActiveAbilityType.RammingSpeed, 3)]
    [InlineData(ActiveAbilityType.BlackRage, 4)]
    [InlineData(ActiveAbilityType.Hurrok, 4)]
    public void NobodyChargesFartherThanThat(ActiveAbilityType ability, int farthest)
    {
        var (battle, reach) = FindReach(ability);
        Assert.Equal(farthest, reach.Max(tile => battle.Runner.InternalBattleQuery.GetDistance(battle.Tile(4, 0), tile)));
    }

    /// <summary>Of an enemy at 4/0 who walks one tile.</summary>
    private static (Battle Battle, IEnumerable<IEntity> Reach) FindReach(ActiveAbilityType ability)
    {
        Battle battle = new();
        battle.Configuration.Abilities.Add(ability, AbilityBench.Numbers("range 3, extraMovement 2"));
        var enemy = battle.Add(Battle.Foe, 4, 0, unit => (unit.Movement, unit.ActiveAbilities) = (1, [ability]));
        battle.Add(Battle.You, 0, 8);
        battle.Start();
        return (battle, battle.Runner.InternalBattleQuery.GetZoneOfTerror(enemy.Entity).AttackableTilesSpecial!);
    }
}
