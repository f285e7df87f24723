using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>What happens to a player's league at the end of a season.</summary>
public enum PvpLeagueChange { up = 0, down = 1, stay = 2, missed = 3 }

/// <summary>An icon that shows whether a player rises or falls.</summary>
public sealed class PvpLeagueChangeStyle : Behaviour
{
    private Image _icon = null!;

    public static PvpLeagueChangeStyle Create(EngineObject parent, float size)
    {
        var icon = Sign("down", "white", parent, size);
        var it = icon.SceneObject.Add<PvpLeagueChangeStyle>();
        it._icon = icon;
        it.SetLeagueChange(PvpLeagueChange.down);
        return it;
    }

    /// <summary>Shows the change. Players without a place stay in their league.</summary>
    public void SetLeagueChange(PvpLeagueChange leagueChange)
    {
        var (sign, color) = leagueChange switch { PvpLeagueChange.up => ("up", "green+15"), PvpLeagueChange.down => ("down", "enemy+35"), _ => ("right", "muted+30") };
        (_icon.Sprite, _icon.Color) = (Theme.Icon(sign), Theme.Color(color));
        SceneObject.SetActive(leagueChange != PvpLeagueChange.missed);
    }
}
