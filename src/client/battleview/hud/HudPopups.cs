using Engine;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>A message that a unit on the board has risen to a higher rarity.</summary>
public sealed class RarityUpWidget : Behaviour
{
    internal ClipPlayer _popupAnimation = null!;
    internal Localize _rarityLabel = null!;
    internal Image _rarityFrame = null!;

    public void Init() => _popupAnimation.SampleFirstFrameAndStop();

    public void Show(Rarity rarity)
    {
        var name = rarity.ToString().ToLowerInvariant();
        _rarityLabel.Term = "Upgrades/RarityName_" + rarity;
        _rarityFrame.Style("tile." + name);
        if (ActiveAndEnabled) Run(HudClips.Play(_popupAnimation));
    }
}

/// <summary>A message that bombs hit the ends of the board from now on.</summary>
public sealed class EndBombardmentWidget : Behaviour
{
    internal ClipPlayer _popupAnimation = null!;
    internal float _delay = 0.3f;

    public void Init() => _popupAnimation.SampleFirstFrameAndStop();

    public void Show()
    {
        if (ActiveAndEnabled) Run(HudClips.Play(_popupAnimation, _delay));
    }
}
