using KalnBattle;

namespace KalnClient;

/// <summary>Finds the leader of the enemies, whom players should watch.</summary>
public static class BattleLeader
{
    private const int Followers = 2;

    /// <summary>The ID of the strongest enemy at the start of the battle. It is empty if there is a boss, if several enemies are as strong, or if the enemy is alone.</summary>
    public static string Find(BattleConfiguration battle)
    {
        if (battle.BossUnit != null) return "";
        var enemies = battle.PredefinedUnits
            .Where(player => battle.Player.Players.TryGetValue(player.Id, out var configuration) && configuration.TeamId == TeamId.Team2_DefaultEnemy)
            .SelectMany(player => player.Units).Select(unit => unit?.UnitId).OfType<string>().Where(id => id.Length > 0).ToList();
        if (enemies.Count <= Followers || enemies.Exists(id => Art.UnitArt.Look(id).IsBoss)) return "";
        var byPower = enemies.Select(id => (Id: id, Power: battle.Units.Find(unit => unit.Id == id)?.Power ?? 0)).OrderByDescending(enemy => enemy.Power).ToList();
        return byPower[0].Power > byPower[1].Power ? byPower[0].Id : "";
    }
}
