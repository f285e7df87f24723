using Art;
using Engine;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The progress to the next level, which brings a chest.</summary>
/// <param name="NeededXp">The experience that the next level needs; null at the last one.</param>
/// <param name="ChestType">The type of the chest, which decides its look.</param>
/// <param name="HasPendingLevelUp">Whether the chest can be opened.</param>
public readonly record struct ChestLevel(int Level, int CurrentXp, int? NeededXp, ChestId? Chest, string? ChestType, bool HasPendingLevelUp);

/// <summary>A level with the progress to the next one, and the chest for it.</summary>
public sealed class ProgressBarWithClaimableChestReward : Behaviour
{
    private const float Height = 204;

    private Image _chest = null!;
    private TextLabel _level = null!, _missing = null!;
    private AdditionalAnimationsRectProgressBar _progress = null!;
    private Button _claim = null!;
    private string _missingTerm = "";
    private LogTopic _logTopic;
    private ChestLevel? _shown;
    private bool _isFilling;

    /// <param name="name">The term for the kind of level.</param>
    /// <param name="text">The term for the tooltip, which explains where the points come from.</param>
    /// <param name="missing">The term that tells how many points are missing, with the parameter XP_MISSING.</param>
    /// <param name="onInspect">Called to show the possible contents of the chest.</param>
    /// <param name="onClaim">Called to open the full chest.</param>
    public static ProgressBarWithClaimableChestReward Create(EngineObject parent, string name, string text, string missing, LogTopic logTopic, Action onInspect, Action onClaim)
    {
        var row = Row(parent, 30, "line.gold");
        var it = row.SceneObject.Add<ProgressBarWithClaimableChestReward>();
        (it._missingTerm, it._logTopic) = (missing, logTopic);
        row.SceneObject.Add<LayoutElement>().PreferredHeight = Height;
        row.Tap(() =>
        {
            if (it._shown?.Chest != null) onInspect();
        });
        row.NameAtRest(name, text);
        Light("gold/50", row, Align.MiddleRight, 60, 0, 420, 420);
        var plate = Panel("plate.gold", row, Align.MiddleLeft, 0, 0, 150, 130).Flow();
        it._level = Text("", "display", plate, Align.MiddleCenter, 0, 2, 130, 100, Align.MiddleCenter);
        var middle = Stack(row, 10).Grow();
        Text(name, "body", middle);
        // The button replaces the full bar, but the chest stays visible.
        it._progress = row.SceneObject.Add<AdditionalAnimationsRectProgressBar>();
        it._progress.RectProgressBar = Progress(middle, "bar.fill.gold", 38);
        it._progress.RectProgressBar.IsHeard = true;
        it._progress.AnimationFinishedAndReachedEnd = new(Reveal.Timeline(row.SceneObject, 0.1f, null, (0, nameof(AskForChest))));
        it._missing = Text("", "caption", middle).In("gold+30");
        it._claim = Act("UI/QuestScreen_Open", "button.green", middle, onClaim).Breathe();
        it._chest = Thing("chest", "epic", row, Align.MiddleRight, 0, 0, 190).Flow().Middle();
        return it;
    }

    /// <summary>The place to which points fly.</summary>
    public Transform Target => _level.Transform;

    /// <summary>Draws attention to the full chest, which has to be opened before something else.</summary>
    public void AskForChest()
    {
        _chest.Pop();
        _claim.Pop();
    }

    /// <summary>Shows the level. Newly gained experience is animated.</summary>
    public void Show(ChestLevel level)
    {
        // The bar may still be moving to this progress.
        if (level == _shown) return;
        var last = _shown;
        _shown = level;
        var (needed, xp) = (level.NeededXp ?? 0, Math.Min(level.CurrentXp, level.NeededXp ?? 0));
        var bar = _logTopic == LogTopic.Quests ? "Quest XP bar" : "XP bar";
        KalnViewLogger.Log(level.NeededXp == null ? $"{bar} - curr: 0" : $"{bar} - curr: {level.CurrentXp} needed: {needed}", _logTopic, LogLevel.Info);
        _progress.Init(needed, updateText: true);
        _isFilling = ActiveAndEnabled && last is { HasPendingLevelUp: false } before && before.Level == level.Level && before.CurrentXp < xp;
        ShowState();
        if (_isFilling)
        {
            _progress.ImmediatelySetValue(last!.Value.CurrentXp);
            _progress.Animate(xp, HandleOnFilled, null);
        }
        else _progress.ImmediatelySetValue(xp);
        _level.Say(Numbers.Write(level.Level));
        _chest.SceneObject.SetActive(level.Chest != null);
        _chest.ShowChestImage(level.ChestType);
        _missing.Say(_missingTerm, ("XP_MISSING", needed - xp));
    }

    /// <summary>When the page is shown again, the bar has its final value.</summary>
    protected override void OnDisabled()
    {
        if (!_isFilling) return;
        _isFilling = false;
        _progress.ImmediatelySetValue(_shown!.Value.CurrentXp);
        ShowState();
    }

    private void HandleOnFilled()
    {
        _isFilling = false;
        ShowState();
        if (_shown is { HasPendingLevelUp: true }) SoundPlayer.Instance?.OnMeterFilledUp();
        else SoundPlayer.Instance?.OnMeterFinishedFilling();
    }

    /// <summary>Shows the button to open the chest, but only after the bar has been filled.</summary>
    private void ShowState()
    {
        var (isFull, hasNext) = (!_isFilling && _shown is { HasPendingLevelUp: true }, _shown is { NeededXp: not null });
        // After the last level there is no progress to show.
        _progress.RectProgressBar.SceneObject.SetActive(!isFull && hasNext);
        _missing.SceneObject.SetActive(!isFull && hasNext);
        _claim.SceneObject.SetActive(isFull);
    }
}
