/*
 * Builds one reward slot: a picture holder, a tick in the corner and an arrow beside it in the
 * same parent. Create assembles the parts and begins as Inactive. Init empties the holder and sets
 * the arrow, so a new picture has to go into IconLocator after it and before SetState, whose tint
 * reaches just the graphics present at that moment.
 */
using Engine;
using Engine.Views;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A reward of a row, with an arrow to the next one.</summary>
public sealed class PvpRewardElement : Behaviour
{
    public enum State { Inactive = 0, Active = 1, Checked = 2, Missed = 3 }

    private static readonly Color _availableColor = Color.White, _unavailableColor = new(0.66f, 0.7f, 0.82f);

    private readonly List<Image> _arrowImages = [];
    private CanvasGroup _iconAlphaGroup = null!;
    private SceneObject _checkMark = null!;

    /// <summary>The place for the reward's picture.</summary>
    internal RectTransform IconLocator { get; private set; } = null!;

    public State Current { get; private set; }

    public static PvpRewardElement Create(EngineObject parent, float size)
    {
        var it = At(Shape.New<RectTransform>("Reward", "", parent), Align.MiddleCenter, 0, 0, size, size).Flow().SceneObject.Add<PvpRewardElement>();
        it.IconLocator = Shape.New<RectTransform>("Icon", "", it).Stretch();
        it._iconAlphaGroup = it.IconLocator.SceneObject.Add<CanvasGroup>();
        it._checkMark = Tick(it, Align.LowerRight, 0, 0).SceneObject;
        // The arrow is a child of the parent, not of this element, so hiding this element alone
        // leaves it visible.
        it._arrowImages.Add(Sign("right", "muted", parent, 34));
        it.SetState(State.Inactive);
        return it;
    }

    public void Init(bool isLastElement)
    {
        foreach (var icon in IconLocator.ToArray()) Destroy(icon.SceneObject);
        foreach (var arrow in _arrowImages) arrow.SceneObject.SetActive(!isLastElement);
    }

    public void SetState(State state)
    {
        Current = state;
        _checkMark.SetActive(state == State.Checked);
        // Checked and Missed both fade the picture to half but keep the available colour, as just
        // Inactive is tinted; the tick tells the two apart.
        _iconAlphaGroup.Alpha = state is State.Checked or State.Missed ? 0.5f : 1;
        SetAvailable(state != State.Inactive);
    }

    public void SetAvailable(bool available)
    {
        foreach (var part in IconLocator.GetInChildren<Graphic>()) part.Color = available ? _availableColor : _unavailableColor;
    }
}
