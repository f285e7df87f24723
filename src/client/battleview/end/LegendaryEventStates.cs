namespace KalnClient;

// The steps of the legendary event's result
public sealed class LegendaryEventBES_State_1_Open : OpenState;

/// <summary>Fills the bar of kill points together with the heroes' experience.</summary>
public sealed class LegendaryEventBES_state_2_UpdateXp : UpdateXpState
{
    internal Action? AnimateKillPointsBar;

    protected override void HandleXpStarted() => AnimateKillPointsBar?.Invoke();
}

public sealed class LegendaryEventBES_State_3_Continue : ButtonsState;
