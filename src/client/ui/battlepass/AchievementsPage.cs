/*
 * Brings the achievement screen into three named states for testing and can put made-up
 * achievements in place of the player's own. A state first changes the player's progress, if it
 * needs to, and then calls Open. Open installs the made-up answers when a choice other than the
 * first is set, and goes to the screen last, so that the screen finds them in place. Claim changes
 * the made-up models directly when a reward is collected.
 */
using KalnMeta;

namespace KalnClient;

public sealed class AchievementsPage : MenuPage
{
    public const string New = "New", Rich = "Rich", Over = "Over";

    private const int Many = 500, Begun = 10;

    /// <summary>
    /// Progress that the three milestones need. Against them the stage (0, 25) is ready to collect,
    /// as 25 reaches 20, while (1, 25) still waits for 30.
    /// </summary>
    private static readonly int[] _goals = [20, 30, 40];

    /// <summary>The progress of the test achievements: one has a reward to collect, the last one is finished.</summary>
    private static readonly (int Claimed, int Progress)[] _stages = [(0, 25), (0, 10), (1, 25), (2, 35), (3, 45)];

    private int _madeUp;

    public override string Name => "achievementscreen";

    protected override (string, Action<MenuSystems>)[] States =>
    [
        (New, Open),
        (Rich, menus =>
        {
            Grow();
            Open(menus);
        }),
        (Over, menus =>
        {
            Grow(battles: 12);
            var achievements = menus.Player.AchievementProgression;
            // The inner loop ends once the current milestone counts as claimed, so it relies on
            // ClaimReward moving the achievement on. The first achievement is skipped and keeps
            // its progress.
            foreach (var achievement in achievements.GetAllAchievements().Skip(1))
                while (!achievement.GetCurrentMilestone().IsClaimed()) achievements.ClaimReward(achievement.Id, isCheat: true);
            Open(menus);
        }),
    ];

    protected override DebugElement[] Controls =>
    [
        new DebugChoice("Achievements", ["The player's own", "In every stage", $"{Many} empty ones"], () => _madeUp, to =>
        {
            _madeUp = to;
            Again();
        }) { Note = "In every stage: whoever claims the last star of the first one begins it anew." },
    ];

    private void Open(MenuSystems menus)
    {
        if (_madeUp > 0) MakeUp(menus.Player.AchievementProgression);
        menus.viewCommandExecutor.ToAchievements();
    }

    private void MakeUp(IAchievementProgression real)
    {
        // Zip stops at the shorter list, so a player with three achievements gets the first three
        // stages.
        List<TestAchievementModel> all = _madeUp == 1
            ? [.. real.GetAllAchievements().Zip(_stages, (it, stage) => Create(it, stage.Claimed, stage.Progress))]
            : [.. Enumerable.Range(0, Many).Select(i => TestDouble.New<TestAchievementModel>(it => it._Id = new($"{i}")))];
        MadeUp.Answer<IAchievementProgression>((question, _) =>
        {
            if (question == nameof(IAchievementProgression.GetAllAchievements)) return all.ConvertAll(it => it.Object);
            // Whatever id is asked for, the answer is the current milestone of the first
            // achievement.
            if (question == nameof(IAchievementProgression.GetCurrentMilestone)) return all[0].GetCurrentMilestone();
            return question == nameof(IAchievementProgression.ClaimReward) && all[0]._GetMilestones.Count > 0 ? Claim(all[0]) : null;
        });
    }

    private static TestAchievementModel Create(IAchievementModel like, int claimed, int progress)
    {
        var milestones = Enumerable.Range(0, _goals.Length).Select(i => TestDouble.New<TestAchievementMilestoneModel>(it =>
        {
            (it._Id, it._GetMilestoneIndex, it._GetNeededProgress, it._GetCurrentProgress) = (AchievementTaskId.applyUpgrades, i, _goals[i], claimed == 0 && i > 0 ? Begun : progress);
            (it._IsClaimed, it._IsRewardClaimable, it._GetReward) = (i < claimed, i == claimed && progress >= _goals[i], like.GetMilestones()[0].GetReward());
        })).ToList();
        return TestDouble.New<TestAchievementModel>(it =>
        {
            (it._Id, it._GetMilestones, it._GetAmountOfClaimedMilestones) = (like.Id, milestones.ConvertAll(milestone => milestone.Object), claimed);
            // Three claimed milestones would give index 3, past the end; the cap keeps it at 2,
            // the last and already claimed one.
            it._GetCurrentMilestoneIndex = Math.Min(claimed, _goals.Length - 1);
            it._GetCurrentMilestone = milestones[it._GetCurrentMilestoneIndex];
        });
    }

    /// <summary>The next milestone can be claimed at once.</summary>
    private static Reward? Claim(TestAchievementModel achievement)
    {
        // Read before the index moves on, otherwise the reward of the following milestone would be
        // returned.
        var reward = achievement.GetCurrentMilestone()?.GetReward()?.Reward;
        var milestones = achievement._GetMilestones.ConvertAll(it => (TestAchievementMilestoneModel)it);
        var next = (achievement._GetCurrentMilestoneIndex + 1) % milestones.Count;
        // From index 0, milestone 0 becomes claimed and 1 ready. After index 2 the remainder gives
        // 0: nothing is claimed any more and the first milestone is ready again.
        for (var i = 0; i < milestones.Count; i++) (milestones[i]._IsClaimed, milestones[i]._IsRewardClaimable) = (i < next, i == next);
        (achievement._GetCurrentMilestoneIndex, achievement._GetCurrentMilestone, achievement._GetAmountOfClaimedMilestones) = (next, milestones[next], next);
        return reward;
    }
}
