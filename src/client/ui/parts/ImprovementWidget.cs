using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>
/// A dot that tells how much can be improved or collected behind a button. It is updated whenever the player's state has changed, but at most once a frame, as finding the answer can take long.
/// </summary>
public sealed class ImprovementWidget : Behaviour
{
    private const int LargestNumber = 9;

    private Image _image = null!, _glow = null!;
    private TextLabel _numberLabel = null!;
    private Image _sign = null!;
    private bool _isWish;
    private UserProgressionSaveType _saveType;
    private bool _update, _isRegistered;

    public Func<ImprovementState>? OnUpdateGreenDot { get; set; }

    /// <summary>Whether the dot shows a number. Otherwise it shows a plus for what is possible, or an icon for what the player still lacks.</summary>
    public bool ShowNumber { get; set; }

    /// <param name="container">The button or other object that gets the dot. An existing dot is kept.</param>
    public static ImprovementWidget SetUp(
        EngineObject container, Func<ImprovementState>? onUpdateGreenDot, bool showNumber = true, UserProgressionSaveType saveType = UserProgressionSaveType.All, float x = 16, float y = 16)
    {
        var it = (container as SceneObject ?? ((Component)container).SceneObject).GetInChildren<ImprovementWidget>(true).FirstOrDefault() ?? Create(container, saveType, x, y);
        it.SetGameStateUpdateType(saveType);
        (it.OnUpdateGreenDot, it.ShowNumber) = (onUpdateGreenDot, showNumber);
        it.UpdateState();
        return it;
    }

    /// <summary>Sets after which changes of the player's state the dot is updated.</summary>
    public void SetGameStateUpdateType(UserProgressionSaveType saveType)
    {
        if (saveType == _saveType) return;
        if (_isRegistered)
        {
            GlobalEvents.RemoveGameStateUpdatedPerFrameAction(_saveType, RequestUpdate);
            GlobalEvents.AddGameStateUpdatedPerFrameAction(saveType, RequestUpdate);
        }
        _saveType = saveType;
    }

    /// <summary>Updates the dot. During a battle nothing is done, as no dot is visible.</summary>
    public void UpdateState()
    {
        if (OnUpdateGreenDot != null && !RunningBattle.IsBattleActive) SetState(OnUpdateGreenDot());
    }

    public void SetState(ImprovementState state)
    {
        var isReady = state.Level == ImprovementLevel.Green;
        // Things that the player can't do yet are not counted.
        var showsNumber = ShowNumber && state.Level is ImprovementLevel.Green or ImprovementLevel.Yellow;
        _image.SceneObject.SetActive(showsNumber ? state.amount > 0 : state.Level != ImprovementLevel.None && !(ShowNumber && state.Level == ImprovementLevel.Red));
        _glow.SceneObject.SetActive(isReady && _image.SceneObject.ActiveSelf);
        var isWish = _isWish && state.Level == ImprovementLevel.Red;
        _image.Style(isReady ? "badge" : isWish ? "badge.red" : "badge.dark");
        _image.Breathe(isReady ? 0.08f : 0);
        _numberLabel.SceneObject.SetActive(showsNumber);
        _numberLabel.In(isReady ? "white" : "gold");
        _sign.SceneObject.SetActive(!showsNumber);
        (_sign.Sprite, _sign.Color) = (Theme.Icon(isReady ? "plus" : state.Level == ImprovementLevel.Yellow ? "search" : isWish ? "up" : "lock"), Theme.Color(isReady || isWish ? "white" : "muted"));
        _sign.RaycastTarget = isReady && _sign.Get<Explanation>() != null;
        _sign.RectTransform.SizeDelta = new(isReady ? 34 : 28);
        _numberLabel.Text = PrettyAmount(state.amount);
    }

    /// <summary>Sets the tooltip, which is shown while the dot is green.</summary>
    public void SayAtRest(string term) => _sign.NameAtRest(term);

    /// <summary>Makes the dot mark something that a hero could use. It has no lock for what the hero lacks, as that would look as if the thing itself could not be taken.</summary>
    public ImprovementWidget AsWish()
    {
        _isWish = true;
        return this;
    }

    public void Hide()
    {
        _image.SceneObject.SetActive(false);
        _glow.SceneObject.SetActive(false);
    }

    public static string PrettyAmount(int amount) => amount <= LargestNumber ? Numbers.Write(amount) : $"{LargestNumber}+";

    protected override void OnFrame()
    {
        if (!_update) return;
        _update = false;
        UpdateState();
    }

    /// <summary>The dot is only built when it becomes visible, as many never do.</summary>
    protected override void OnEnabled()
    {
        if (_image == null || _isRegistered) return;
        Register();
        // While it was disabled the dot has missed changes.
        RequestUpdate();
    }

    protected override void OnDestroyed()
    {
        if (_isRegistered) GlobalEvents.RemoveGameStateUpdatedPerFrameAction(_saveType, RequestUpdate);
    }

    private void Register()
    {
        if (_isRegistered) return;
        _isRegistered = true;
        GlobalEvents.AddGameStateUpdatedPerFrameAction(_saveType, RequestUpdate);
    }

    private void RequestUpdate() => _update = true;

    private static ImprovementWidget Create(EngineObject container, UserProgressionSaveType saveType, float x, float y)
    {
        var it = At(Shape.New<RectTransform>("Improvement", "", container), Align.UpperRight, x, y, 48, 48).SceneObject.Add<ImprovementWidget>();
        it._glow = Parts.Light("green+20/70", it, Align.MiddleCenter, 0, 0, 104, 104);
        it._glow.SceneObject.SetActive(false);
        it._image = Panel("badge", it, Align.MiddleCenter, 0, 0, 48, 48);
        it._numberLabel = Text("", "number.center", it._image, Align.MiddleCenter, 0, 0, 44, 38, Align.MiddleCenter);
        it._sign = Sign("plus", "white", it._image, Align.MiddleCenter, 0, 0, 34);
        it._saveType = saveType;
        if (it.SceneObject.ActiveInHierarchy || !MemoryGameConfigToggles.moveImprovementWidgetEventRegistration) it.Register();
        return it;
    }
}
