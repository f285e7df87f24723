/*
 * Shows one new power level with the progress towards the next, the chest tier, the rewards and a
 * list of notes on what else is new. Make builds the page and sets the level labels that the base
 * class declares, while the note rows are made in Show as they are needed. Show fills everything
 * before it calls Begin, and ShowAdditionalInfo later reveals the notes that Show left active.
 */
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<PowerLevelUpSequenceScreen> powerLevelUp => field ??= Create<PowerLevelUpSequenceScreen>();
}

/// <summary>The player has reached a new power level.</summary>
public sealed class PowerLevelUpSequenceScreen : ALevelUpSequenceScreen
{
    /// <summary>Who tells of this shows how much it has become.</summary>
    public const string Stamina = "maxStamina";

    /// <summary>
    /// The delay between one note and the next as they appear.
    /// </summary>
    private const float NoteStep = 0.1f;

    /// <summary>
    /// Grows to the longest list shown so far and never shrinks; rows that are not needed are
    /// hidden and used again later.
    /// </summary>
    private readonly List<(SceneObject Row, Image Sign, TextLabel Text, TextLabel Number)> _notes = [];
    private TextLabel _chestInfo = null!, _source = null!;
    private VerticalLayout _noteColumn = null!;
    private RectProgressBar _score = null!;

    /// <param name="additionalInfo">What else is new at this level.</param>
    public void Show(
        Level newPowerLevel, int currentPowerScore, int powerScoreNeededForNextLevel, int newMaxStamina, int previousMaxStamina, List<LootReward> rewards,
        List<(ManualResourceAnimationTrigger? Trigger, Reward Reward)> resourceBarAnimationTriggers, List<PowerLevelAdditionalInfo>? additionalInfo)
    {
        // The screen is kept between level-ups, so what the last one took from the pools goes back
        // first.
        ReturnAllTrackedInstancesToPool();
        // Nothing follows the highest level.
        _score.SceneObject.SetActive(powerScoreNeededForNextLevel > 0);
        // From nothing on, as its numbers say.
        _score.Init(Math.Max(1, powerScoreNeededForNextLevel));
        _score.ImmediatelySetValue(currentPowerScore);
        _score.Text.Text = Numbers.Write(currentPowerScore, powerScoreNeededForNextLevel);
        // The bar is more than full, since each level has a page of its own.
        if (powerScoreNeededForNextLevel > 0 && currentPowerScore >= powerScoreNeededForNextLevel) _source.Say("UI/PowerLevelUpSequenceScreen_NextReached", ("LEVEL", newPowerLevel.GetValue() + 1));
        else _source.Say("UI/PowerLevelUpSequenceScreen_Source");
        _chestInfo.Say(KalnLocalization.Ui.PowerLevelUpSequenceScreen_NewChestTier, newPowerLevel.GetValue());
        // Without a list the comparison with null is false, so the column is hidden and the loop
        // below makes no rows.
        _noteColumn.SceneObject.SetActive(additionalInfo?.Count > 0);
        while (_notes.Count < additionalInfo?.Count) _notes.Add(MakeNote());
        // Goes through all rows, not just the needed ones: with three rows and one info, row 0 is
        // filled and rows 1 and 2 get null, which hides them.
        foreach (var (i, note) in _notes.Index()) ShowNote(note, additionalInfo?.Count > i ? additionalInfo[i] : null, newMaxStamina, previousMaxStamina);
        // Comes after the notes are set, because ShowAdditionalInfo chooses its rows by whether
        // they are active.
        Begin(newPowerLevel, rewards, resourceBarAnimationTriggers);
    }

    /// <summary>
    /// Starts the notes one after another and returns the time that this takes. Three notes start
    /// at 0, 0.1 and 0.2, which gives 0.2 plus Motion.Slow; without notes it is 0, so there is
    /// nothing to wait for.
    /// </summary>
    protected override float ShowAdditionalInfo()
    {
        var shown = _notes.FindAll(note => note.Row.ActiveSelf);
        foreach (var (i, note) in shown.Index()) note.Row.Transform.Pop(i * NoteStep, 1.2f);
        return shown.Count == 0 ? 0 : (shown.Count - 1) * NoteStep + Motion.Slow;
    }

    internal override void Make()
    {
        var column = MakeColumn();
        Text("UI/PowerLevelUpSequenceScreen_Tooltip_Title", "title.center", column).Rim();

        var levels = Shape.New<RectTransform>("Levels", "", column).Size(0, 330);
        // The lights are made before the plates so that they lie behind them.
        Light("gold/70", levels, Align.MiddleCenter, 0, 0, 1150, 1150, "rays").Spin();
        Light("gold/55", levels, Align.MiddleCenter, 0, 0, 720, 720);
        var before = Panel("plate", levels, Align.MiddleCenter, -260, 0, 140, 124);
        LevelBefore = Text("", "title.center", before, Align.MiddleCenter, 0, 2, 120, 80, Align.MiddleCenter).In("muted+20");
        Sign("right", "gold", levels, Align.MiddleCenter, -160, 0, 56);
        var now = Panel("plate.next", levels, Align.MiddleCenter, 0, 0, 300, 264);
        LevelNow = Text("", "display", now, Align.MiddleCenter, 0, 6, 260, 190, Align.MiddleCenter).In("goldText");
        (LevelNow.FontSize, LevelNow.OutlineWidth) = (170, 0);
        now.Explain(KalnLocalization.Tooltips.PowerLevelUpSequenceScreenTooltip);

        _score = Progress(column, "bar.fill.gold", 40).Explain(KalnLocalization.Tooltips.PowerLevelUpSequenceScreenTooltip);
        _source = Text("", "body.center", column);
        MakeRewards(column);
        var chest = Row(column, 16, "pill.low");
        chest.Padding = new(20, 24, 8, 8);
        Thing("chest", "epic", chest, Align.MiddleCenter, 0, 0, 52).Flow();
        _chestInfo = Text("", "body", chest).Grow();
        // Stays empty here; MakeNote adds its rows when Show first needs them.
        _noteColumn = Stack(column, column.Spacing);
        MakeContinue(column).TaughtAs(TutorialType.ClosePowerLevelUpButton);
    }

    /// <summary>
    /// Makes an empty row, which ShowNote fills. The parts are created from left to right as the
    /// tuple is evaluated, and the growing text pushes the number to the far end.
    /// </summary>
    private (SceneObject Row, Image Sign, TextLabel Text, TextLabel Number) MakeNote()
    {
        var row = Row(_noteColumn, 16, "pill.low");
        row.Padding = new(20, 24, 8, 8);
        return (row.SceneObject, Sign("star", "gold", row, 52), Text("", "body", row).Grow(), Text("", "number", row).In("green+20"));
    }

    private static void ShowNote((SceneObject Row, Image Sign, TextLabel Text, TextLabel Number) note, PowerLevelAdditionalInfo? info, int newMaxStamina, int previousMaxStamina)
    {
        // A row without info is only hidden; its old content stays until the row is used again.
        note.Row.SetActive(info != null);
        // It keeps its place until then.
        note.Row.GetOrAddComponent<CanvasGroup>().Alpha = 0;
        if (info is not { } it) return;
        // An icon made for this screen comes first, even for stamina, then the energy sign for
        // stamina, then the theme's icon of that name, and a star if there is none.
        var isStamina = it.IconId == Stamina;
        (note.Sign.Sprite, note.Sign.Color) = KalnVisuals.PowerLevelUpSequenceScreenFeatureIcon(it.IconId) is { } own ? (own, Color.White) : isStamina ? RewardWidget.EnergySign : (Theme.Icon(it.IconId ?? "") ?? Theme.Icon("star"), Theme.Color("gold"));
        note.Text.Say(it.LocalizationKey ?? "");
        // Set both ways, because the row may have shown stamina at an earlier level.
        note.Number.SceneObject.SetActive(isStamina);
        // Passes the new maximum and the gain: from 100 to 120 the text gets 120 and 20.
        if (isStamina) note.Number.Say(KalnLocalization.Ui.PowerLevelUpSequenceScreen_StaminaModification, newMaxStamina, newMaxStamina - previousMaxStamina);
    }
}
