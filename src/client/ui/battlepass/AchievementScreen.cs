using Engine;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<AchievementScreen> achievementScreen => field ??= navigation.CreateMenu<AchievementScreen>(it => it.Init(Player.AchievementProgression));
}

/// <summary>The goals of a whole career. What can be collected stands first, what is over last.</summary>
[Route(ScreenType.Achievements)]
public sealed class AchievementScreen : PageScreen
{
    private const float BadgeSize = 300;

    private readonly Dictionary<AchievementId, AchievementWidget> _rows = [];
    private IAchievementProgression _achievementProgression = null!;
    private List<IAchievementModel> _achievements = [];
    private ScrollRect _scroll = null!;
    private WidgetList<AchievementWidget> _widgets = null!;
    private TextLabel _claimed = null!, _waiting = null!;
    private RectProgressBar _progress = null!;
    private Button _claimAll = null!;
    private VerticalLayout _words = null!;
    private HorizontalLayout _waitingRow = null!;

    protected override string Title => "UI/Home_Achievements";

    public void Init(IAchievementProgression achievementProgression) => (_achievementProgression, GuiId) = (achievementProgression, GuiId.AchievementScreen);

    public override void Show()
    {
        // Rows stay where they are while the player collects.
        if (IsHidden())
        {
            _achievements = [.. Sort(_achievementProgression.GetAllAchievements())];
            if (_scroll != null) _scroll.NormalizedPosition = Vector2.One;
        }
        base.Show();
    }

    protected override void Build()
    {
        var head = Row(Head, 40);
        Light("gold/50", head, Align.MiddleLeft, -130, 0, 560, 560, "rays").Spin(5);
        Thing("badge", "legendary", head, Align.MiddleLeft, 0, 0, BadgeSize).Flow();
        var words = _words = Stack(head, 10).Grow();
        var count = Row(words, 18);
        _claimed = Text("", "display", count).In("gold").Rim(5);
        Text("UI/Achievements_Stars", "body", count);
        _progress = Progress(words, "bar.fill.gold", 32);
        var waiting = _waitingRow = Row(words, 18);
        _waiting = Text("", "body", waiting).In("green+20").Grow();
        _claimAll = Act("UI/Inbox_ClaimAll", "button.green", waiting, () => ViewCommandExecutor.ClaimAllAchievements());
        _claimAll.SceneObject.Add<GreenAsGold>();
        var list = Scroll(Body);
        _scroll = list.GetInParents<ScrollRect>(true)!;
        _widgets = new(this, list);
        Fit();
    }

    protected override void OnRectChanged()
    {
        base.OnRectChanged();
        if (_claimAll != null) Fit();
    }

    /// <summary>A wide window has little room beside the list, and much above and below.</summary>
    private void Fit() => _claimAll.Transform.SetParent((PageLayout.IsWide ? (Component)_words : _waitingRow).Transform, false);

    protected override void Fill()
    {
        var (claimed, all) = (_achievements.Sum(it => it.GetAmountOfClaimedMilestones()), _achievements.Sum(it => it.GetAmountOfAllMilestones()));
        // Collecting one makes the next of the same goal ready, and all of them are collected at once.
        var waiting = _achievements.Sum(it => it.GetMilestones().Count(milestone => milestone.IsRewardClaimable()));
        _claimed.Say("UI/ProgressBarProgress", ("CURRENT", claimed), ("MAX", all));
        _progress.Init(all, hideText: true);
        _progress.ImmediatelySetValue(claimed);
        _waiting.Say("UI/Achievements_Waiting", ("AMOUNT", waiting));
        _waiting.SceneObject.SetActive(waiting > 0);
        _claimAll.SceneObject.SetActive(waiting > 1);
        _rows.Clear();
        foreach (var achievement in _achievements)
        {
            var row = _rows[achievement.Id] = _widgets.Add();
            row.Show(new(achievement, milestone => HandleOnAchievementGotClaimed(achievement.Id, milestone)));
        }
    }

    /// <summary>The rewards lie behind the player, and the row shows the next milestone already.</summary>
    private void HandleOnAchievementGotClaimed(AchievementId id, IAchievementMilestoneModel milestone)
    {
        // The second of two quick taps comes too late for this one and too early for the next.
        if (!IsHidden() && milestone.IsClaimed() && _rows.TryGetValue(id, out var row)) row.PlayClaimSequence(milestone);
    }

    /// <summary>The nearest goals stand before others; equals keep their order.</summary>
    internal static IEnumerable<IAchievementModel> Sort(IEnumerable<IAchievementModel> achievements) =>
        from achievement in achievements
        let milestone = achievement.GetCurrentMilestone()
        let place = milestone.IsRewardClaimable() ? 0 : milestone.IsClaimed() ? 2 : 1
        orderby place, place == 1 ? (float)milestone.GetCurrentProgress() / milestone.GetNeededProgress() : 0 descending
        select achievement;
}
