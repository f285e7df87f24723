using Engine;
using Engine.Views;
using KalnMeta;

namespace KalnClient;

/// <summary>The button that starts a battle in which a machine of war can join the heroes.</summary>
public sealed partial class MachineOfWarStartButton : Behaviour
{
    internal Localize continueButtonBottomLocalize = null!;
    internal SceneObject ContinueButtonMachineOfWarCheckmark = null!;
    internal Image ContinueButtonMachineOfWarIcon = null!;
    internal Button ColoredButton = null!;
    internal Color StandardTextColor = Color.White, CantPlayTextColor = Theme.Color("enemy+45");

    /// <param name="below">The line on the button that tells how many units are chosen.</param>
    public static MachineOfWarStartButton On(Button button, Localize below)
    {
        var it = button.SceneObject.Add<MachineOfWarStartButton>();
        (it.ColoredButton, it.continueButtonBottomLocalize) = (button, below);
        it.ContinueButtonMachineOfWarIcon = Pieces.Sign("truck", "white", button, Align.UpperLeft, 16, -10, 44);
        it.ContinueButtonMachineOfWarCheckmark = Pieces.Sign("check", "green", button, Align.UpperLeft, 36, -26, 40).SceneObject;
        return it;
    }

    public void Show(int currentUnitAmount, int minUnitAmount, int maxUnitAmount, bool hasMachineOfWarSelected)
    {
        var (canPlay, isFull) = (currentUnitAmount >= minUnitAmount, currentUnitAmount >= maxUnitAmount && hasMachineOfWarSelected);
        // With forMachinesOfWar the text tells that no machine of war has been chosen.
        KalnLocalization.Ui.Battle_UnitDeployment_MaxUnitAmountNotReached(continueButtonBottomLocalize, currentUnitAmount, maxUnitAmount, forMachinesOfWar: !hasMachineOfWarSelected);
        ContinueButtonMachineOfWarCheckmark.SetActive(hasMachineOfWarSelected);
        ContinueButtonMachineOfWarIcon.Color = hasMachineOfWarSelected ? Color.White : Theme.Color("muted-30");
        ColoredButton.Style(!canPlay ? "button.off" : isFull ? "button.green" : "button.turquoise");
        continueButtonBottomLocalize.Label.Color = canPlay ? StandardTextColor : CantPlayTextColor;
    }
}

/// <summary>The emblem of the faction that a hero-release event is about.</summary>
public sealed partial class HeroReleaseEventEmblem : Behaviour
{
    internal Image Inlay = null!;

    public void Show(string? factionId) => Inlay.Sprite = KalnVisuals.FactionSprite(factionId);
}

/// <summary>Shows the medals of a battle, from bronze to platinum.</summary>
public sealed partial class MedalsWidget : Behaviour
{
    /// <param name="MedalToShow">The highest medal that was reached; null for none.</param>
    /// <param name="OnClick">Receives the object at which a tooltip belongs.</param>
    public sealed record ViewData(Medal? MedalToShow, Action<SceneObject> OnClick);

    internal List<SceneObject> _enabledMedals = [], _disabledMedals = [];
    internal SceneObject _tooltipAnchor = null!;
    private ViewData? _data;

    public void Show(ViewData data)
    {
        _data = data;
        var reached = data.MedalToShow is { } medal ? (int)medal : -1;
        for (var i = 0; i < _enabledMedals.Count; i++)
        {
            _enabledMedals[i].SetActive(reached >= i);
            _disabledMedals[i].SetActive(reached < i);
        }
        SceneObject.SetActive(true);
    }

    public void Hide()
    {
        _data = null;
        SceneObject.SetActive(false);
    }

    public void OnTap() => _data?.OnClick?.Invoke(_tooltipAnchor);
}
