using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Where a season of the arena leads.</summary>
public enum PvpLeagueChange { up = 0, down = 1, stay = 2, missed = 3 }

/// <summary>Tells at a glance whether somebody rises or falls.</summary>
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

    /// <summary>Who has no place yet does neither.</summary>
    public void SetLeagueChange(PvpLeagueChange leagueChange)
    {
        var (sign, color) = leagueChange switch { PvpLeagueChange.up => ("up", "green+15"), PvpLeagueChange.down => ("down", "enemy+35"), _ => ("right", "muted+30") };
        (_icon.Sprite, _icon.Color) = (Theme.Icon(sign), Theme.Color(color));
        SceneObject.SetActive(leagueChange != PvpLeagueChange.missed);
    }
}
