using KalnBattle;

namespace KalnClient;

/// <summary>Who stands out among the enemies, so that players see at once whom to watch.</summary>
public static class BattleLeader
{
    private const int Followers = 2;

    /// <summary>The id of the strongest enemy with which the battle begins; empty where there is a boss, several are as strong, or nobody follows.</summary>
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
