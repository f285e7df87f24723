using Engine;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

// Keys that tap for the player
public sealed partial class KalnGameViews
{
    internal static void ListenToKeys()
    {
        RunningBattle.ChooseNextUnit = static isBack => SceneObject.FindAll<KalnMainView>().FirstOrDefault(static it => it.GameViews != null)?.GameViews.ChooseNextUnit(isBack);
        RunningBattle.TapAbility = static index =>
        {
            var hud = SceneObject.FindAll<KalnAbilitySelectionHud>().FirstOrDefault(static it => it.ActiveAndEnabled);
            if (hud?.Buttons.ElementAtOrDefault(index)?.Get<Button>() is { } button && GoldButton.GetFreePlace(button) is { } place) EventRouter.TapAt(place);
        };
    }

    /// <summary>Taps the next of the player's units that can still act, once whoever is chosen is let go of: he might take the tap for his target.</summary>
    public void ChooseNextUnit(bool isBack)
    {
        if (IsPaused || IsAutoPlayActive || Devices.Fingers.Count > 0 || !_visualBattleQuery.IsBattleStarted() || !_visualBattleQuery.IsHumanPlaying()) return;
        var usable = _visualBattleQuery.GetUsableUnitsFor(CurrentPlayerEntityId);
        if (isBack) usable.Reverse();
        var chosen = usable.FindIndex(it => it.Id == _visualBattleQuery.SelectedUnit?.Id);
        foreach (var unit in usable.Skip(chosen + 1).Concat(usable.Take(chosen)))
        {
            if (GetActor(unit.Id) is not { } view) continue;
            var place = (view as UnitView)?.MainTile?.Position ?? view.Position;
            if (_input.FindGround(place) == null) continue;
            if (_visualBattleQuery.SelectedUnit != null) _unitSelectionFsm.HandleOnBackButtonPressed();
            if (_visualBattleQuery.SelectedUnit == null) _input.TapGround(place);
            return;
        }
    }
}
