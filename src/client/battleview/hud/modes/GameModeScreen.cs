using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The display of a game mode over its battles, below the units' portraits. It is built at its first use and hidden until <see cref="Show"/>.</summary>
public abstract class GameModeScreen : Screen
{
    /// <summary>The distance from the upper edge to the display, which leaves room for two rows of portraits.</summary>
    protected const float Top = -262;

    private CanvasGroup _fader = null!;

    /// <summary>The position of the highest part in an upright window.</summary>
    protected virtual float Uppermost => Top;

    /// <summary>The parent for everything that stands below the portraits in an upright window.</summary>
    protected RectTransform Place { get; private set; } = null!;

    public void SetHidden(bool hidden) => SceneObject.SetActive(!hidden);

    protected abstract void Build();
    protected virtual void Arrange(RectTransform place) => BattleShape.BelowPortraits(place, Uppermost);

    /// <summary>Shows or hides the display. A hidden one stays active but can't be tapped.</summary>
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

    /// <summary>Adds the number of remaining rounds, which jumps when it changes.</summary>
    protected (TextLabel Number, Localize Words, UIPunchAnimation Jump) Rounds(EngineObject parent, Align corner, float x, float y)
    {
        var plate = Panel("plate.gold", parent, corner, x, y, 150, 132).Explain("UI/BattleHUD_RoundsLeft", "UI/BattleHUD_RoundsLeft_Text");
        plate.RaycastTarget = true;
        var number = Text("", "title.center", plate, Align.MiddleCenter, 0, 12, 130, 66, Align.MiddleCenter);
        var words = At(Shape.New<Localize>("Words", "caption.center", plate), Align.LowerCenter, 0, 20, 130, 30);
        return (number, words, number.SceneObject.Add<UIPunchAnimation>());
    }
}
