using System.Diagnostics.CodeAnalysis;
using KalnBattle;

namespace KalnMeta;

/// <summary>The battle pass.</summary>
public interface IBattlePassProgression
{
    bool TryGetModelOfCurrentlyActiveEvent([NotNullWhen(true)] out IBattlePassModel? model);
    void AddScorePointsForVictory(GameMode gameMode);
    void AddScorePointsForRaid(GameMode gameMode);
    void AddScorePointsForQuest(int amount);
    void AddScorePointsForPurchase(int amount);
    void UnlockPremiumLocally(LiveEventId liveEventId);
    void UnlockExtraPremiumLocally(LiveEventId liveEventId);
}

/// <summary>The battle pass of one event.</summary>
public interface IBattlePassModel
{
    int GetAmountOfClaimableRewards();
    int GetAmountOfClaimableQuests();
    bool CanFinishBattlePassManually();
}
