/*
 * Checks that a player's saved progression survives the trip through SavedDataJson. One test fills
 * the records through their own methods, writes them, reads them back and writes them again; the
 * other starts from an empty object and from a null entry. Two equal texts would not reveal a
 * value that is missing from both, so single values are also asserted on the object that was read.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class UserProgressionDataTests
{
    [Fact]
    public void WhatWasWrittenIsReadBack()
    {
        UserProgressionData data = new();
        data.player.Reset();
        data.player.SetAvatar(new("unit", "frame"));
        data.player.SetTimestampOfReminder(new(5), "r");
        data.resources.SetResource(ResourceType.gems, 7);
        data.units.AddUnit("a").EquipItem(ItemSlot.Slot2, new(new(3)));
        data.consumables.Add(ConsumableType.xpBooks, "book", 2);
        data.campaigns.GetOrAdd(CampaignType.Standard, new() { id = "c", battles = [new()] }).AddLevelAndMarkAsUnreached(usesTokens: true);
        data.quests.AddQuest(new() { id = new("q"), wasSeenByQuestScreen = true, tasks = [new() { type = QuestTaskType.UseAbility, target = 4 }] });
        data.inbox.AddItem(new RewardedInfoUserInboxItem { id = new("i"), type = "userRewardedInfo", claimed = true });
        data.energy.SetEnergyAtServerTime(9, 9, new(2020, 1, 1, 0, 0, 0, DateTimeKind.Utc));
        data.achievements.ClaimNextReward(new("x"));
        data.experiment.experiments.Add(new() { experimentId = "e", acknowledged = false });
        data.loot.SetRolls("urn", "red", 3);
        data.waves.MarkOneTimeRewardAsCollected(1, 2);
        // Set so that the search for this word in the text can prove that the code is not written.
        // No other value here may contain the word.
        data.transferCode = "secret";

        string json = SavedDataJson.Serialize(data);
        UserProgressionData read = SavedDataJson.Deserialize<UserProgressionData>(json)!;

        Assert.Equal(json, SavedDataJson.Serialize(read));
        Assert.DoesNotContain("secret", json);
        Assert.Equal(7, read.resources.GetResourceAmount(ResourceType.gems));
        Assert.Equal(0, read.resources.GetResourceAmount(ResourceCategory.Shards, "a"));
        Assert.Equal(("unit", "frame"), (read.player.GetSelectedAvatar().AvatarId, read.player.GetSelectedAvatar().FrameId));
        Assert.Equal(new(new(3)), read.units.GetUnit("a").GetEquippedItem(ItemSlot.Slot2));
        Assert.IsType<RewardedInfoUserInboxItem>(Assert.Single(read.inbox.GetItems()));
        Assert.False(Assert.Single(read.experiment.experiments).acknowledged);
        // Marking wave 2 of battle 1 also makes entries for the waves 0 and 1 before it, which
        // read as not collected.
        Assert.Equal([false, false, true], read.waves.GetCollectedOneTimeRewardsOfCurrentBattleByWave(1));
        Assert.Equal(0, Assert.Single(read.campaigns.data[CampaignType.Standard]["c"].GetLevelsWithTokens()).Index);
        Assert.Equal((true, false, false), (read.loot.HasUrn("urn"), read.loot.HasUrn("red"), read.waves.HasHonorYourHeroesData()));
    }

    [Fact]
    public void AnEmptyStateHasEveryRecord()
    {
        UserProgressionData read = SavedDataJson.Deserialize<UserProgressionData>("{}")!;
        Assert.Equal(SavedDataJson.Serialize(new UserProgressionData()), SavedDataJson.Serialize(read));
        // A null where a stored group of resources belongs must neither fail nor stay null for the
        // reader: the amount is 0.
        Assert.Equal(0, SavedDataJson.Deserialize<UserProgressionData>("""{"resources":{"_resources":{"Global":null}}}""")!.resources.GetResourceAmount(ResourceType.gold));
        read.Reset();
        Assert.Equal((new Level(1), "intro1"), (read.player.GetRealPowerLevel(), read.player.GetSelectedProfileTheme()));
    }
}
