/*
 * Shows one achievement as a row that is open, ready to claim or finished. Build makes the parts
 * once, before the first Show; Show then fills them for the current milestone and sets every
 * switch anew, since a reused row still carries the state of its last achievement. A tap on the
 * claim button hands OnClaimed to the command executor, and the callback that AchievementScreen
 * puts there leads back to PlayClaimSequence.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <param name="OnClaimed">Called with the milestone whose reward the player has seen.</param>
public sealed record AchievementWidgetData(IAchievementModel AchievementModel, Action<IAchievementMilestoneModel> OnClaimed);

/// <summary>An achievement with a star for each milestone, and the reward of the next one.</summary>
public sealed class AchievementWidget : PoolableWidget
{
    /// <summary>
    /// Milestones beyond the fifth have no star: Show leaves them out and PlayClaimSequence skips
    /// them, but the tooltip lists them.
    /// </summary>
    private const int MostStars = 5;
    private const float Height = 152, RewardSize = 118, RightWidth = 226, TitleSize = 36, StarSize = 30, AmountSize = 20;

    /// <summary>
    /// Shares its index with _milestoneAmounts: entry 2 of both belongs to the third milestone.
    /// </summary>
    private readonly Image[] _stars = new Image[MostStars];
    private readonly TextLabel[] _milestoneAmounts = new TextLabel[MostStars];
    private AchievementWidgetData _data = null!;
    private Image _plate = null!, _sign = null!;
    private Localize _title = null!, _description = null!;
    private RectProgressBar _progress = null!;
    private RectTransform _rewardPlace = null!;
    private WidgetList<RewardWidget> _reward = null!;
    private TextLabel _share = null!;
    private Button _claim = null!;
    private SceneObject _completed = null!;

    /// <summary>
    /// Needs a Show before it, as _data is null until then.
    /// </summary>
    public IAchievementModel Achievement => _data.AchievementModel;

    public void Show(AchievementWidgetData data)
    {
        _data = data;
        var (achievement, milestone, milestones) = (data.AchievementModel, data.AchievementModel.GetCurrentMilestone(), data.AchievementModel.GetMilestones());
        // The current milestone decides the state of the whole row. If it is already claimed, the
        // achievement counts as finished; if neither flag is set, the goal is still open.
        var (isClaimable, isOver) = (milestone.IsRewardClaimable(), milestone.IsClaimed());
        this.Style(isClaimable ? "line.gold" : isOver ? "line.off" : "line");
        _plate.Style(isClaimable ? "plate.gold" : isOver ? "plate.dark" : "plate");
        (_sign.Sprite, _sign.Color) = (Theme.Icon(SignOf(milestone.TaskId)), Theme.Color(isClaimable ? "gold+20" : isOver ? "muted" : "own+45"));
        KalnLocalization.Ui.AchievementTitle(_title, achievement.Id, achievement.GetCurrentMilestoneIndex(), milestones.Count);
        _title.Label.In(isOver ? "muted" : "text");
        KalnLocalization.Ui.AchievementDescription(_description, milestone.TaskId, achievement.GetDescriptionLocalizationParameters());
        for (var i = 0; i < MostStars; i++)
        {
            // Visits all five places, as the previous achievement may have used more of them. With
            // 3 milestones, places 3 and 4 are hidden, and the next line keeps the loop from
            // reading past the list.
            _stars[i].Transform.Parent!.SceneObject.SetActive(i < milestones.Count);
            if (i >= milestones.Count) continue;
            _stars[i].Color = Theme.Color(milestones[i].IsClaimed() ? "gold" : "panelHigh+10");
            _milestoneAmounts[i].Text = Numbers.Write(milestones[i].GetNeededProgress());
        }

        // An open goal shows bar, share and reward, a claimable one button and reward, a finished
        // one the closing line instead of all these.
        _progress.SceneObject.SetActive(!isClaimable && !isOver);
        _progress.Init(milestone.GetNeededProgress(), updateText: true);
        _progress.ImmediatelySetValue(milestone.GetCurrentProgress());
        _claim.SceneObject.SetActive(isClaimable);
        _share.SceneObject.SetActive(!isClaimable && !isOver);
        // Widened to long before the multiplication, so that a large progress times 100 does not
        // overflow an int. The division drops the fraction: 199 of 200 gives 99, not 100. A goal
        // of 0 is divided by 1.
        _share.Text = Numbers.Percent((long)milestone.GetCurrentProgress() * 100 / Math.Max(1, milestone.GetNeededProgress()));
        _completed.SetActive(isOver);
        _rewardPlace.SceneObject.SetActive(!isOver);
        if (!isOver && milestone.GetReward() is { } reward) _reward.Add().Show(reward, default);
    }

    /// <summary>Lets the star of a claimed milestone land on the row.</summary>
    public void PlayClaimSequence(IAchievementMilestoneModel milestone)
    {
        // The index counts from 0. Without a star for it, the sound is still played.
        if (milestone.GetMilestoneIndex() < MostStars) _stars[milestone.GetMilestoneIndex()].Pop(from: 3);
        SoundPlayer.Instance?.OnVictoryStar();
    }

    protected override void Build()
    {
        this.AsRow(20, "line");
        SceneObject.Add<LayoutElement>().MinHeight = Height;
        _plate = Panel("plate", this, Align.MiddleLeft, 0, 0, 118, 104).Flow();
        _sign = Sign("star", "own+45", _plate, Align.MiddleCenter, 0, 1, 60);
        var middle = Stack(this, 4).Grow();
        var head = Row(middle, 10);
        var title = Text("", "heading", head).Grow();
        // A title in smaller letters would look less important than the others, so that long ones wrap.
        (title.MaxSize, title.FontSize, title.Wrap, _title) = (0, TitleSize, true, title.SceneObject.Add<Localize>());
        // _data is still null while Build runs, so the lambda has to read it when invoked. It then
        // lists the achievement that the row shows at that time.
        var stars = Row(head, 6).Explain(rows => rows.AddTitle("UI/Achievements_Milestones").AddSeparator().AddDescription(
            text => text.Label.Text = string.Join("\n", _data.AchievementModel.GetMilestones().Select(it => Numbers.Write(it.GetNeededProgress())))));
        for (var i = 0; i < MostStars; i++)
        {
            var milestone = Stack(stars, 0);
            (milestone.ExpandWidth, milestone.ChildAlignment) = (false, Align.UpperCenter);
            _stars[i] = Sign("star", "gold", milestone, StarSize);
            _milestoneAmounts[i] = Text("", "caption.center", milestone);
            (_milestoneAmounts[i].MaxSize, _milestoneAmounts[i].FontSize) = (0, AmountSize);
        }
        _description = Text("", "body", middle).In("muted+10").SceneObject.Add<Localize>();
        _progress = Progress(middle);
        var reward = Row(this, 0);
        (_rewardPlace, _reward) = (reward.RectTransform, new(this, reward, RewardSize, RewardSize));
        // Reads _data at the tap, so that one button serves whatever milestone the row shows by
        // then.
        _claim = Act("UI/QuestScreen_Claim", "button.green", this, () => ViewCommandExecutor.ClaimAchievement(_data.AchievementModel.Id, _rewardPlace, _data.OnClaimed, isCheat: false)).Breathe();
        // After a claim the row is filled again for the next milestone. The role lets further quick taps claim that milestone, too.
        _claim.Role = typeof(AchievementWidget);
        // The same minimum width as the share, which stands here while the goal is open, so that
        // the middle column keeps its room when one replaces the other.
        _claim.GetOrAddComponent<LayoutElement>().MinWidth = RightWidth;
        _share = Text("", "title", this).In("muted");
        (_share.Alignment, _share.SceneObject.Add<LayoutElement>().MinWidth) = (Align.MiddleRight, RightWidth);
        var completed = Row(this, 10);
        Sign("check", "green+20", completed, 40);
        Text("UI/Achievements_AllStars", "body", completed);
        _completed = completed.SceneObject;
    }

    /// <summary>
    /// Picks the icon name that Show passes to Theme.Icon. A kind of task without a case of its own
    /// gets the medal.
    /// </summary>
    private static string SignOf(AchievementTaskId task) => task switch
    {
        AchievementTaskId.ownHeroes or AchievementTaskId.ownCompleteFactions => "people",
        AchievementTaskId.ownHeroesAtMinRarity or AchievementTaskId.ownHeroesAtMinProgressionIndex or AchievementTaskId.ownHeroesAtMinLevel or AchievementTaskId.ownHeroesAtMinRank => "up",
        AchievementTaskId.upgradeItems => "hammer", AchievementTaskId.applyUpgrades => "wrench", AchievementTaskId.extractDust => "dust",
        AchievementTaskId.completeCampaignChapter => "castle", AchievementTaskId.winCampaignBattles => "flag", AchievementTaskId.achieveCampaignStars => "star",
        AchievementTaskId.winBattles => "trophy", AchievementTaskId.winBattlesWithoutLosingHeroes => "heart", AchievementTaskId.dealDamage => "strong", AchievementTaskId.defeatEnemies => "sword",
        AchievementTaskId.useAbilities => "magic", AchievementTaskId.collectPiecesOfLoot => "bag", AchievementTaskId.openChests => "chest", AchievementTaskId.spendResource => "coin",
        _ => "medal",
    };
}
