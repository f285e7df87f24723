using System.Diagnostics.CodeAnalysis;

namespace KalnMeta;

/// <summary>The battle pass.</summary>
public interface IBattlePassProgression
{
    bool TryGetModelOfCurrentlyActiveEvent([NotNullWhen(true)] out IBattlePassModel? model);
}

/// <summary>The battle pass of one event.</summary>
public interface IBattlePassModel
{
    int GetAmountOfClaimableRewards();
    int GetAmountOfClaimableQuests();
    bool CanFinishBattlePassManually();
}
