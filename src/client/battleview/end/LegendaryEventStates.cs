namespace KalnClient;

// The steps of the legendary event's result
public sealed class LegendaryEventBES_State_1_Open : OpenState;

/// <summary>The kill points fill together with the experience.</summary>
public sealed class LegendaryEventBES_state_2_UpdateXp : UpdateXpState
{
    internal Action? AnimateKillPointsBar;

    protected override void HandleXpStarted() => AnimateKillPointsBar?.Invoke();
}

public sealed class LegendaryEventBES_State_3_Continue : ButtonsState;
