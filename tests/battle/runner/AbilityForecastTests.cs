namespace KalnBattle.Tests;

public class AbilityForecastTests
{
    /// <summary>Heroes whom a person has placed are no part of the configuration, so a battle set up from it alone is over at once.</summary>
    [Fact]
    public void WhatAbilitiesDoIsForetoldForHeroesWhoWerePlacedLaterToo()
    {
        var battle = new Battle();
        battle.Configuration.Victory.VictoryConditions.Add(VictoryConditionType.KillAllEnemyUnits, 0);
        var (knight, enemy) = (battle.Add(Battle.You, 4, 4), battle.Add(Battle.Foe, 4, 5));
        battle.Start();

        var foretold = new BattleForecast(battle.Runner).Predict(knight.Entity, null, enemy.Entity, knight.Entity.GetNormalAttackType());

        Assert.Contains(foretold, unit => unit.Unit == enemy.Id && unit.IsHurt);
        Assert.Equal(100, enemy.Health);
    }
}
