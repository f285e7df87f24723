using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>What a game mode shows over its battles, below the units' portraits. It builds itself once and stays hidden until it is shown.</summary>
public abstract class GameModeScreen : Screen
{
    /// <summary>Below two rows of portraits, from the upper edge.</summary>
    protected const float Top = -262;

    private CanvasGroup _fader = null!;

    /// <summary>Where the uppermost part of an upright window hangs.</summary>
    protected virtual float Uppermost => Top;

    /// <summary>What stands below the portraits of an upright window belongs in there.</summary>
    protected RectTransform Place { get; private set; } = null!;

    public void SetHidden(bool hidden) => SceneObject.SetActive(!hidden);

    protected abstract void Build();
    protected virtual void Arrange(RectTransform place) => BattleShape.BelowPortraits(place, Uppermost);

    /// <summary>It stays where it is, but can neither be seen nor tapped.</summary>
    protected void Fade(bool isVisible) => (_fader.Alpha, _fader.BlocksRaycasts) = (isVisible ? 1 : 0, isVisible);

    protected override void OnCreated()
    {
        BuildCanvas(sortingOrder: 3);
        BattleShape.Scale(Get<CanvasScaler>()!);
        _fader = SceneObject.Add<CanvasGroup>();
        Place = Shape.New<RectTransform>("Place", "", this).Stretch();
        Arrange(Place);
        Build();
        SceneObject.SetActive(false);
    }

    /// <summary>How many rounds are left, which jumps when it changes.</summary>
    protected (TextLabel Number, Localize Words, UIPunchAnimation Jump) Rounds(EngineObject parent, Align corner, float x, float y)
    {
        var plate = Panel("plate.gold", parent, corner, x, y, 150, 132).Explain("UI/BattleHUD_RoundsLeft", "UI/BattleHUD_RoundsLeft_Text");
        plate.RaycastTarget = true;
        var number = Text("", "title.center", plate, Align.MiddleCenter, 0, 12, 130, 66, Align.MiddleCenter);
        var words = At(Shape.New<Localize>("Words", "caption.center", plate), Align.LowerCenter, 0, 20, 130, 30);
        return (number, words, number.SceneObject.Add<UIPunchAnimation>());
    }
}
