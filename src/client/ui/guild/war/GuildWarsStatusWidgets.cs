using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

// Widgets that several pages of a guild war share

/// <summary>The number of attacks that the player has left.</summary>
public sealed class GuildWarsAttemptsWidget : Behaviour
{
    /// <param name="Amount">The number of remaining attacks.</param>
    public readonly record struct ViewData(int Amount, int MaxAmount);

    private Fact _amount = null!;

    public static GuildWarsAttemptsWidget Create(EngineObject parent)
    {
        var amount = Fact.Create(RewardWidget.SignOf(ResourceType.guildWarToken), parent);
        amount.Explain("UI/GuildWars_Tokens_Title", "UI/GuildWars_Tokens_Text");
        var it = amount.SceneObject.Add<GuildWarsAttemptsWidget>();
        it._amount = amount;
        return it;
    }

    public void Show(ViewData data) => _amount.Say(false, KalnLocalization.Ui.StaminaTokens_Amount(data.Amount, data.MaxAmount));
}

/// <summary>The line-ups of a defender side by side: a filled field for each that stands, and a pulsing one while it is being attacked.</summary>
public sealed class GuildWarsSlotStatusesWidget : Behaviour
{
    /// <summary>The place is free, or the line-up stands, is being attacked or was defeated.</summary>
    public enum LineUpState { Free, Standing, Attacked, Fallen }

    private const float AttackAnimationDuration = 0.25f, AttackAnimationMinAlpha = 0.5f, Edge = 3, Gap = 1.5f;

    private readonly List<Image> _marks = [];
    private readonly List<Image> _attacked = [];
    private float _since;

    /// <summary>Makes a widget that fills its parent.</summary>
    public static GuildWarsSlotStatusesWidget Create(EngineObject parent) => Shape.New<RectTransform>("LineUps", "", parent).Stretch().SceneObject.Add<GuildWarsSlotStatusesWidget>();

    public void Show(IReadOnlyList<LineUpState> slots, bool isEnemy)
    {
        _attacked.Clear();
        while (_marks.Count < slots.Count) _marks.Add(Shape.New<Image>("LineUp", "", this));
        for (var i = 0; i < _marks.Count; i++)
        {
            // Only standing and attacked line-ups have a mark. Without one the place is free before the war, and defeated later.
            var (mark, isAttacked) = (_marks[i], i < slots.Count && slots[i] == LineUpState.Attacked);
            mark.SceneObject.SetActive(isAttacked || i < slots.Count && slots[i] == LineUpState.Standing);
            if (i >= slots.Count) continue;
            mark.Style(isAttacked ? "bar.fill.gold" : isEnemy ? "bar.fill.enemy" : "bar.fill");
            (mark.RaycastTarget, mark.Color) = (false, mark.Color.WithAlpha(1));
            (mark.RectTransform.AnchorMin, mark.RectTransform.AnchorMax) = (new(i / (float)slots.Count, 0), new((i + 1f) / slots.Count, 1));
            (mark.RectTransform.OffsetMin, mark.RectTransform.OffsetMax) = (new(Gap + (i == 0 ? Edge : 0), Edge), new(-Gap, -Edge));
            if (isAttacked) _attacked.Add(mark);
        }
    }

    protected override void OnFrame()
    {
        _since = _attacked.Count == 0 ? 0 : _since + Clock.Delta;
        var way = _since / AttackAnimationDuration % 2;
        foreach (var mark in _attacked) mark.Color = mark.Color.WithAlpha(1 - (1 - AttackAnimationMinAlpha) * (way > 1 ? 2 - way : way));
    }
}

/// <summary>Warns members who don't take part or have not fought yet. A tap tells what to do.</summary>
public sealed class GuildWarsEnlistmentBannerWidget : Behaviour
{
    public enum State { Hidden = 0, NoParticipation = 1, NotEnlisted = 2 }

    private TextLabel _text = null!;

    /// <summary>The layout with the warning, for further lines below it.</summary>
    public EngineObject Words { get; private set; } = null!;

    public static GuildWarsEnlistmentBannerWidget Create(EngineObject parent, Func<IGuildWarsSharedState?> war, bool isLarge = false)
    {
        var row = Row(parent, isLarge ? 16 : 10, "line.enemy");
        row.Padding = isLarge ? new(22, 22, 16, 16) : new(16, 20, 8, 8);
        Sign("warning", "enemy+30", row, isLarge ? 46 : 36);
        var it = row.SceneObject.Add<GuildWarsEnlistmentBannerWidget>();
        it.Words = isLarge ? Stack(row, 4).Grow() : row;
        it._text = Text("", isLarge ? "heading" : "body", it.Words);
        row.Explain((title, text) =>
        {
            var state = GuildWarsCommandHelper.CreateEnlistmentData(war());
            title.Show(GetTerm(state));
            text.Show(state == State.NoParticipation ? "UI/GuildWars_Tokens_Text" : TermOf(KalnLocalization.GuildWars.WelcomePopup_NotEligable_Condition3_Tooltip));
        });
        return it;
    }

    public void Show(State state)
    {
        SceneObject.SetActive(state != State.Hidden);
        _text.Say(GetTerm(state));
    }

    internal static string GetTerm(State state) => TermOf(state == State.NoParticipation ? KalnLocalization.GuildWars.NotParticipationBanner : KalnLocalization.GuildWars.NotEnlistedBanner);
}

/// <summary>The phase of the war in its colour, with the remaining time.</summary>
public sealed class GuildWarsTimer : Behaviour
{
    private TextLabel _phase = null!, _time = null!;
    private Countdown _phaseRemaining = null!;

    public static GuildWarsTimer Create(EngineObject parent)
    {
        var row = Row(parent, 10, "pill");
        row.Padding = new(14, 20, 6, 6);
        Sign("clock", "gold", row, 38);
        var it = row.SceneObject.Add<GuildWarsTimer>();
        (it._phase, it._time) = (Text("", "body", row), Text("", "body", row));
        it._phaseRemaining = Countdown.On(it._time);
        return it;
    }

    /// <param name="timeLeft">The remaining time; null between two wars.</param>
    public void Show(TimeSpan? timeLeft, GuildWarsStatus status, ITimeSource time, Action? onOver = null)
    {
        _phase.Say(KalnLocalization.GuildWars.Timer_Phase, status).In(GuildWarsCommandHelper.GetPhaseColor(status));
        _time.In(GuildWarsCommandHelper.GetPhaseColor(status));
        _phaseRemaining.Show(time.GetServerTimeUtcAsDateTime() + timeLeft, time, (label, first, second) => label.SetRawText(TimeStringUtil.OneLineFormat(first, second)), onOver);
    }
}

/// <summary>The member whom a leader is moving to another place.</summary>
public sealed class GuildWarsSwitchPlayerWidget : Behaviour
{
    /// <summary>A member with the present place.</summary>
    public sealed record SwitchPlayerData(string WarZoneId, int ZonePartIndex, GuildMemberDto Player);

    private const float FaceSize = 72;

    private WidgetList<PlayerAvatarWidget> _face = null!;
    private TextLabel _text = null!;

    /// <param name="owner">The page, which returns the face to the pool before each <see cref="Show"/>.</param>
    public static GuildWarsSwitchPlayerWidget Create(IWidgetOwner owner, EngineObject parent, Action onCancel)
    {
        var row = Row(parent, 14, "line.legendary");
        row.Padding = new(22, 14, 8, 8);
        var it = row.SceneObject.Add<GuildWarsSwitchPlayerWidget>();
        it._face = new(owner, Shape.New<RectTransform>("Face", "", row).Size(FaceSize, FaceSize), FaceSize, FaceSize);
        it._text = Text("", "heading", row).Grow();
        Act("UI/GuildWars_WarZone_SwitchPlayer_Cancel_Button", "button", row, onCancel);
        return it;
    }

    /// <param name="say">Writes what will happen with the member.</param>
    public void Show(SwitchPlayerData? data, Action<Localize, string?> say)
    {
        SceneObject.SetActive(data != null);
        if (data == null) return;
        _face.Add().Show(data.Player.CreateAvatarData());
        _text.Say(say, data.Player.displayName);
    }
}
