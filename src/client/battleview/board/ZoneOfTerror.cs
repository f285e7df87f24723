#nullable disable annotations // no unit may be looked at
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>Marks the tiles that enemies can hit: those of one unit that is looked at, and those of all enemies together.</summary>
public sealed class ZoneOfTerror(IVisualBattleQuery visualBattleQuery, IKalnGameViews views)
{
    // A tile is in at most one of them
    private readonly OrderedSet<TileView> _tilesShowingUnitZoneOfTerror = [], _tilesShowingPlayerZoneOfTerror = [];
    private IEntity _currentUnit;
    private bool _isShowingUnitZoneOfTerror, _isShowingPlayerZoneOfTerror, _isTemporarilyHidden;

    public void ShowFor(IEntity unit)
    {
        (_isShowingUnitZoneOfTerror, _currentUnit) = (true, unit);
        if (_isTemporarilyHidden) return;
        Hide();
        (_isShowingUnitZoneOfTerror, _currentUnit) = (true, unit);
        Show(visualBattleQuery.GetZoneOfTerror(unit), _tilesShowingUnitZoneOfTerror);
    }

    public void Hide()
    {
        _isShowingUnitZoneOfTerror = false;
        if (_isTemporarilyHidden) return;
        foreach (var tile in _tilesShowingUnitZoneOfTerror)
        {
            if (_isShowingPlayerZoneOfTerror)
            {
                // It goes with the other zone from now on; otherwise its mark would stay for good.
                tile.ShowZoneOfTerror_Attackable();
                _tilesShowingPlayerZoneOfTerror.Add(tile);
            }
            else
            {
                tile.HideZoneOfTerror();
            }
        }
        _tilesShowingUnitZoneOfTerror.Clear();
        _currentUnit = null;
    }

    public void EnablePlayerZoneOfTerror()
    {
        _isShowingPlayerZoneOfTerror = true;
        if (_isTemporarilyHidden) return;
        DisablePlayerZoneOfTerror();
        _isShowingPlayerZoneOfTerror = true;
        KalnBattle.ZoneOfTerror all = new();
        foreach (var enemy in visualBattleQuery.GetEnemyPlayerIds(visualBattleQuery.GetCurrentPlayerEntityId())) all.Merge(visualBattleQuery.GetZoneOfTerror(enemy));
        Show(all, _tilesShowingPlayerZoneOfTerror);
    }

    public void DisablePlayerZoneOfTerror()
    {
        _isShowingPlayerZoneOfTerror = false;
        if (_isTemporarilyHidden) return;
        foreach (var tile in _tilesShowingPlayerZoneOfTerror)
        {
            if (!_isShowingUnitZoneOfTerror || !_tilesShowingUnitZoneOfTerror.Contains(tile)) tile.HideZoneOfTerror();
        }
        _tilesShowingPlayerZoneOfTerror.Clear();
    }

    /// <summary>After a move or an attack.</summary>
    public void Update()
    {
        if (_isTemporarilyHidden) return;
        if (_isShowingUnitZoneOfTerror) ShowFor(_currentUnit);
        if (_isShowingPlayerZoneOfTerror) EnablePlayerZoneOfTerror();
    }

    /// <summary>What is shown and hidden from now on comes back with <see cref="ShowIfTemporarilyHidden"/>.</summary>
    public void TemporarilyHide()
    {
        if (_isTemporarilyHidden) return;
        var (unitZone, playerZone, unit) = (_isShowingUnitZoneOfTerror, _isShowingPlayerZoneOfTerror, _currentUnit);
        Hide();
        DisablePlayerZoneOfTerror();
        (_isShowingUnitZoneOfTerror, _isShowingPlayerZoneOfTerror, _currentUnit) = (unitZone, playerZone, unit);
        _isTemporarilyHidden = true;
    }

    public void ShowIfTemporarilyHidden()
    {
        if (!_isTemporarilyHidden) return;
        _isTemporarilyHidden = false;
        Update();
    }

    private void Show(KalnBattle.ZoneOfTerror zone, OrderedSet<TileView> set)
    {
        if (zone == null) return;
        foreach (var tile in zone.AttackableTilesNormal ?? []) ShowAsZoneOfTerror(tile, set, isNormalAttack: true);
        foreach (var tile in zone.AttackableTilesSpecial ?? []) ShowAsZoneOfTerror(tile, set, isNormalAttack: false);
    }

    private void ShowAsZoneOfTerror(IEntity tile, OrderedSet<TileView> set, bool isNormalAttack)
    {
        if (views.GetTileView(tile.Id) is not { } view)
        {
            KalnViewLogger.Log("ZoneOfTerror returned unit but should only be types. Probably a problem in the TargetingQuery.", LogLevel.Error);
            return;
        }
        if (_tilesShowingUnitZoneOfTerror.Contains(view) || _tilesShowingPlayerZoneOfTerror.Contains(view)) return;
        if (isNormalAttack) view.ShowZoneOfTerror_Attackable();
        else view.ShowZoneOfTerror_Ability();
        set.Add(view);
    }
}
