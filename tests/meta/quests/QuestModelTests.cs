/*
 * Checks what quest, milestone and achievement models derive from the data beneath them. The first
 * two tests build a model over a faked progression whose lambdas read captured variables, so
 * changing a variable changes the next answer. The last test parses configuration alone.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class QuestModelTests
{
    [Fact]
    public void AQuestEndsAtItsTime()
    {
        DateTime end = new(2020, 1, 1), now = end;
        var time = Fake<ITimeSource>.New().On(nameof(ITimeSource.GetServerTimeUtcAsDateTime), _ => now);
        var quests = Fake<IQuestProgression>.New().On(nameof(IQuestProgression.GetValidUntil), _ => end)
            .On(nameof(IQuestProgression.GetQuestRewards), _ => new List<PossibleReward>
            {
                new() { Reward = Reward.ForXp(Reward.BattlePassXpId, 5) }, new() { Reward = Reward.ForQuestXp(9) }, new() { Reward = Reward.ForXp(Reward.BattlePassXpId, 2) },
            });
        QuestModel quest = new(new("q"), quests.Object);
        // The end itself is already too late, so validity stops at exactly that moment. Battle
        // pass XP is added up, 5 + 2 = 7, and the 9 quest XP stay out.
        Assert.Equal((false, 7), (quest.IsStillValid(time.Object), quest.GetBattlePassXpRewardAmount()));
        now = end.AddTicks(-1);
        Assert.True(quest.IsStillValid(time.Object));
        // A quest without an end stays valid even at the last date there is.
        quests.On(nameof(IQuestProgression.GetValidUntil), _ => null);
        now = DateTime.MaxValue;
        Assert.True(quest.IsStillValid(time.Object));
    }

    [Fact]
    public void AMilestoneIsClaimableWhenReached()
    {
        int progress = 99;
        bool isClaimed = false;
        var achievements = Fake<IAchievementProgression>.New().On(nameof(IAchievementProgression.GetCurrentProgress), _ => progress)
            .On(nameof(IAchievementProgression.GetNeededProgress), _ => 100).On(nameof(IAchievementProgression.HasClaimedReward), _ => isClaimed);
        AchievementMilestoneModel milestone = new(new("a"), AchievementTaskId.ownHeroes, achievements.Object, 0);
        Assert.False(milestone.IsRewardClaimable());
        // Going past the needed 100 counts as reached; an exact match is not required.
        progress = 120;
        Assert.True(milestone.IsRewardClaimable());
        isClaimed = true;
        Assert.False(milestone.IsRewardClaimable());
    }

    [Fact]
    public void TheTargetOfAnAchievementGoesByItsTask()
    {
        Assert.Equal(Rarity.Epic, Read(AchievementTaskId.ownHeroesAtMinRarity, "Epic").Rarity);
        // The same task takes a rarity or a resource, and the text decides which.
        Assert.Equal(ResourceType.gold, Read(AchievementTaskId.ownHeroesAtMinRarity, "gold").Resource);
        Assert.Equal(new Level(20), Read(AchievementTaskId.ownHeroesAtMinLevel, 20).XpLevel);
        Assert.Equal(3, Read(AchievementTaskId.ownHeroesAtMinRank, 3).Rank);
        // A number is not read as a rarity, though an enum could be made from it.
        Assert.Null(Read(AchievementTaskId.ownHeroesAtMinRarity, 3).Rarity);
        Assert.Null(new AchievementConfigModel(new() { milestones = [] }).taskTarget);

        static AchievementTaskTarget Read(AchievementTaskId task, object target) =>
            new AchievementConfigModel(new() { taskId = task, taskTarget = Newtonsoft.Json.Linq.JToken.FromObject(target), milestones = [] }).taskTarget!;
    }
}
