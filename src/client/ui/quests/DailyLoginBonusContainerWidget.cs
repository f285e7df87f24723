using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A week of gifts, one for each day on which the player comes. That of today waits for a tap.</summary>
public sealed class DailyLoginBonusContainerWidget : PoolableWidget
{
    private const int Days = 7;
    private const float Gap = 10, CellHeight = 196, CellWidth = (PageLayout.Width - (Days - 1) * Gap) / Days;

    private TextLabel _day = null!;
    private ColumnLayout _week = null!;
    private WidgetList<DailyLoginBonusRewardWidget> _rewards = null!;

    public void Show(IDailyLoginBonusModel dailyLoginBonusModel)
    {
        var (bonuses, today) = (dailyLoginBonusModel.GetBonuses(), dailyLoginBonusModel.GetIndexOfClaimableBonus());
        // After the gift of today the next one is for tomorrow.
        var claimed = bonuses.Count(bonus => bonus.State == DailyLoginBonusState.Claimed);
        _day.Say("UI/QuestScreen_DailyLoginBonusDay", ("DAY", Math.Max(1, today is { } index ? index + 1 : claimed)), ("DAYS", bonuses.Count));
        foreach (var (i, bonus) in bonuses.Index()) _rewards.Add().Show(bonus, i + 1, isToday: i == today);
    }

    protected override void Build()
    {
        this.AsStack(10);
        var head = Row(this);
        Text("UI/QuestScreen_DailyLoginBonusGifts", "heading", head).Grow();
        _day = Text("", "caption", head);
        _week = Grid(this, CellWidth, Gap);
        _rewards = new(this, _week, CellWidth, CellHeight);
    }

    /// <summary>Beside a wide page's list there is room for half a week in a row.</summary>
    protected override void OnRectChanged()
    {
        if (_week != null) _week.LeastWidth = PageLayout.IsWide ? 200 : CellWidth - 1;
    }
}

public sealed class DailyLoginBonusRewardWidget : PoolableWidget
{
    private TextLabel _day = null!;
    private Image _ground = null!, _light = null!, _checkmark = null!;
    private WidgetList<RewardWidget> _reward = null!;

    public void Show(DailyLoginBonusItemDto bonus, int day, bool isToday)
    {
        var isClaimed = bonus.State == DailyLoginBonusState.Claimed;
        _ground.Style(isToday ? "line.gold" : isClaimed ? "line.off" : "line");
        this.Breathe(isToday ? 0.03f : 0);
        _light.SceneObject.SetActive(isToday);
        _day.Say(isToday ? "UI/QuestScreen_DailyLoginBonusToday" : Numbers.Write(day)).In(isToday ? "gold" : "muted");
        var tile = _reward.Add();
        tile.Show(bonus.Reward, new() { ShowGreyedOut = isClaimed });
        tile.OnTap = isToday ? ViewCommandExecutor.ClaimDailyLoginBonus : null;
        _checkmark.SceneObject.SetActive(isClaimed);
        _checkmark.Transform.SiblingIndex = int.MaxValue;
    }

    protected override void Build()
    {
        var size = RectTransform.SizeDelta.X - 16;
        _ground = Shape.New<Image>("Ground", "line", this).Stretch();
        _light = Light("gold/50", this, Align.MiddleCenter, 0, 0, 300, 340);
        _day = Text("", "number.center", this, Align.UpperCenter, 0, -10, size, 40, Align.MiddleCenter);
        _reward = new(this, Slot("Reward", this, Align.LowerCenter, 0, 8, size, size), size, size);
        _checkmark = Tick(this, Align.LowerCenter, 0, 30);
    }
}
