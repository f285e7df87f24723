/*
 * Checks how rewards are collected on the achievements page by tapping its buttons and comparing
 * the claimed milestones before and after. Each test begins the page in its Rich state and waits
 * before it searches the scene. xUnit creates a new instance for each test, so each has its own
 * World, disposed at the end.
 */
using Engine;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class AchievementScreenTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    [Fact]
    public void CollectingPaysAndLeavesTheRowWhereItIs()
    {
        var menus = new AchievementsPage().Begin(AchievementsPage.Rich);
        _world.Wait();
        var achievements = menus.Player.AchievementProgression.GetAllAchievements();
        var first = AchievementScreen.Sort(achievements).First();
        // Both numbers are taken before the tap, which changes them.
        var (claimed, waiting) = (first.GetAmountOfClaimedMilestones(), Taps.Buttons("UI/QuestScreen_Claim").Count());
        Assert.Equal(achievements.Count(it => it.GetCurrentMilestone().IsRewardClaimable()), waiting);

        _world.Tap("UI/QuestScreen_Claim");
        Assert.Equal(claimed + 1, first.GetAmountOfClaimedMilestones());
        // The row just collected from must still be on top, although its current milestone may now
        // rank lower.
        Assert.Equal(first.Id, AchievementAt(0));
    }

    [Fact]
    public void EachOfSeveralQuickTapsCollectsAStep()
    {
        new AchievementsPage().Begin(AchievementsPage.Rich);
        _world.Wait();
        // Needs a row with at least two steps reached but not claimed: three reached and one
        // claimed gives 2, which passes. First throws if the Rich state has no such row.
        var row = SceneObject.FindAll<AchievementWidget>().First(it => it.ActiveAndEnabled && it.Achievement.GetMilestones().Count(IsReached) - it.Achievement.GetAmountOfClaimedMilestones() > 1);
        var (achievement, claimed) = (row.Achievement, row.Achievement.GetAmountOfClaimedMilestones());
        // The point is fixed once, so both taps hit the same spot whatever the row does after the
        // first.
        var place = Taps.Buttons("UI/QuestScreen_Claim").Single(it => it.GetInParents<AchievementWidget>() == row).RectTransform.OnScreen().Center;
        for (var i = 0; i < 2; i++)
        {
            EventRouter.TapAt(place, isFinger: true);
            _world.Step(0.15f);
        }
        Assert.Equal(claimed + 2, achievement.GetAmountOfClaimedMilestones());

        static bool IsReached(IAchievementMilestoneModel it) => it.GetCurrentProgress() >= it.GetNeededProgress();
    }

    /// <summary>Also the second step of an achievement, which only the first one makes the next.</summary>
    [Fact]
    public void CollectingAllLeavesNothing()
    {
        var menus = new AchievementsPage().Begin(AchievementsPage.Rich);
        _world.Wait();
        var achievements = menus.Player.AchievementProgression.GetAllAchievements().ToList();
        var before = achievements.ConvertAll(it => it.GetAmountOfClaimedMilestones());
        // The announced amount is read before the tap and later compared with the steps really
        // claimed.
        var told = SceneObject.FindAll<Localize>().Single(it => it.Term == "UI/Achievements_Waiting").SceneObject.Get<TermParameters>()!.Get("AMOUNT");
        _world.Tap("UI/Inbox_ClaimAll");
        Assert.Equal($"{achievements.Sum(it => it.GetAmountOfClaimedMilestones()) - before.Sum()}", told);
        // At least one achievement must gain two steps or more, for example from 1 to 3; otherwise
        // the follow-up step would go untested.
        Assert.Contains(achievements.Zip(before), it => it.First.GetAmountOfClaimedMilestones() > it.Second + 1);
        Assert.DoesNotContain(achievements, it => it.GetCurrentMilestone().IsRewardClaimable());
    }

    [Fact]
    public void WhatCanBeCollectedStandsFirstAndWhatIsOverLast()
    {
        new AchievementsPage().Begin(AchievementsPage.Rich);
        _world.Wait();
        // Rows are read from the top down, a larger Y being higher. Claimable ranks 2, claimed -1,
        // and the rest by progress, so 3 of 12 gives 0.25; the cast to float keeps that fraction.
        var places = SceneObject.FindAll<AchievementWidget>().Where(it => it.ActiveAndEnabled).OrderByDescending(it => it.RectTransform.OnScreen().Center.Y)
            .Select(it => it.Achievement.GetCurrentMilestone()).Select(it => it.IsRewardClaimable() ? 2f : it.IsClaimed() ? -1 : (float)it.GetCurrentProgress() / it.GetNeededProgress()).ToList();
        Assert.Equal(places.OrderDescending(), places);
        // Equal ranks throughout would pass the order check without proving anything.
        Assert.NotEqual(places[0], places[^1]);
    }

    /// <summary>
    /// Counts places from 0 at the top of the screen, among active rows only.
    /// </summary>
    private static AchievementId AchievementAt(int place) =>
        SceneObject.FindAll<AchievementWidget>().Where(it => it.ActiveAndEnabled).OrderByDescending(it => it.RectTransform.OnScreen().Center.Y).ElementAt(place).Achievement.Id;
}
