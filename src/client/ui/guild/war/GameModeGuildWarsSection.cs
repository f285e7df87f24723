using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The war of the player's guild on the battle tab.</summary>
public sealed class GameModeGuildWarsSection : AGameModeButton
{
    protected override GuiElement GuiElementId => GuiElement.GuildWars;
    protected internal override int Order => 50;
    protected internal override bool IsThere => FeatureUnlocker.IsGuildWarEnabled();
    protected internal override TimeSpan? TimeLeft => Player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState().State?.GetTimeLeft();
    protected override string Title => "UI/GuildWars_GameModeButton_Title";
    protected override string Unit => "sarmaAlmoric";
    protected override string Rarity => "legendary";

    protected override GameMode? Mode => GameMode.GuildWars;
    protected override string Below => GuildWarsCommandHelper.GetStatus(Player);

    protected override ImprovementState OnUpdateGreenDot() => ImprovementCalculator.GetForGuildWarsGameModeButton();
    protected override void HandleOnClickedInternal() => ViewCommandExecutor.ToGuildWars(true);
    protected internal override bool GameModeIsUnlocked() => FeatureUnlocker.HasUnlockedGuildWar();

    protected override (string, string, (string, object?)[]) GetLockedFlyoutLoca() =>
        ("UI/GuildWars_GameModeButton_Status_UnlockCondition", "UI/GuildWars_GameModeButton_Status_UnlockCondition", [("LEVEL", GuildWarsCommandHelper.GetPowerLevelNeeded(Player))]);
}
