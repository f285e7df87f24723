using Engine;
using Engine.Views;
using KalnMeta;

namespace KalnClient;

/// <summary>How the battle tokens of one mode look, and what is told about them.</summary>
/// <param name="terms">What the mode's terms begin with.</param>
/// <param name="mode">As rewards name it.</param>
/// <param name="sprite">Where there is none, they look as they do as a reward.</param>
/// <param name="costing">What costs one, where that is not each battle.</param>
public abstract class ATokenWidgetVisuals(string terms, string mode, Func<KalnVisualConfiguration, Sprite?> sprite, string costing = "")
{
    protected ITooltipManager? TooltipManager { get; private set; }
    private IAbstractStaminaProgression? _battleTokens;

    public void Init(ITooltipManager? tooltipManager, IAbstractStaminaProgression? battleTokens) => (TooltipManager, _battleTokens) = (tooltipManager, battleTokens);

    public virtual Sprite? GetTokenSprite() => (KalnVisuals.Configuration is { } configuration ? sprite(configuration) : null) ?? KalnVisuals.StaminaSprite(mode);
    public virtual (Sprite Sprite, Color Color) Sign => (GetTokenSprite()!, Color.White);
    public string NameTerm => $"UI/{terms}_Tooltip_Headline";
    public virtual bool ShowAmountText() => true;

    /// <summary>How many of them stand side by side; the number beside them tells the rest.</summary>
    public virtual int MaxTokenSpriteAmount() => 1;

    /// <summary>What the token that comes next is filled with at least.</summary>
    public virtual float MinTokenFill() => 0.25f;

    public virtual void HandleOnBattleTokensTapped(SceneObject button) => ShowDefaultTooltip(button);

    /// <summary>What they are for, how fast they come back, and when that ends.</summary>
    protected void ShowDefaultTooltip(SceneObject button)
    {
        if (_battleTokens is not { } tokens) return;
        DynamicTooltipDefinition rows = new(
            new DynamicTooltipTitle(NameTerm), new DynamicTooltipSeparator(DynamicTooltipSeparator.Style.Classic), new DynamicTooltipDescription($"UI/{terms}_Tooltip_Description{costing}"));
        var (stopsIn, full) = (tokens.GetConfiguredStaminaRegenerationTimeLeft(), tokens.TimeUntilNextFullStamina());
        var isNextComing = EventTokens.IsNextComing(tokens);
        if (isNextComing) rows.AddDescription(text => KalnLocalization.Tooltips.Token_RegenerationTime_Info(text, tokens.TimeBetweenIncreases(), full > stopsIn ? null : full));
        if (stopsIn is { } end)
        {
            // Whoever has them all gets another one only if it can still grow.
            if (!isNextComing && (tokens.GetCurrentAmount() < tokens.GetMaxAmount() || tokens.TimeBetweenIncreases() > end)) end = TimeSpan.Zero;
            rows.Add(new DynamicTooltipSeparator(DynamicTooltipSeparator.Style.Classic));
            rows.AddInfo(text => KalnLocalization.Tooltips.Token_Regeneration_Info(text, end), textColor: end > TimeSpan.Zero ? null : Theme.Color("enemy+30"));
        }
        TooltipManager?.ShowDynamicTooltip(button, ArrowPosition.Down, rows, replaceExistingTooltip: true);
    }
}

/// <summary>Tokens of an event that ends.</summary>
public static class EventTokens
{
    /// <returns>Whether one grows that will still be ready before they stop.</returns>
    public static bool IsNextComing(IAbstractStaminaProgression tokens) => tokens.IsRegenerating() && !(tokens.TimeUntilNextIncrease() > tokens.GetConfiguredStaminaRegenerationTimeLeft());

    /// <returns>Whether whoever has none left will not get one before the event ends.</returns>
    public static bool AreOver(UserProgression player, IAbstractStaminaProgression? tokens, LiveEventId? id) =>
        tokens != null && id is { } it && player.LiveEventsProgression.GetLiveEvent(it) is { } liveEvent && liveEvent.HasEndTime()
        && (!IsNextComing(tokens) || tokens.TimeUntilNextIncrease() >= liveEvent.GetTimeLeft(player.TimeSource));

    /// <summary>For whoever has none left.</summary>
    /// <param name="usual">As long as new ones come.</param>
    public static string GetReason(
        UserProgression player, IAbstractStaminaProgression? tokens, LiveEventId? id, string usual = "UI/WavesGameMode_BattlePreviewPopup_OutOfBattleTokens_Flyout") =>
        AreOver(player, tokens, id) ? "UI/BattleTokens_NoMore" : usual;
}

public sealed class LegendaryEventTokenWidgetVisuals() : ATokenWidgetVisuals("BattleTokens", "leg", it => it.LegendaryEventTokenSprite);
public sealed class LinearHeroEventTokenWidgetVisuals() : ATokenWidgetVisuals("BattleTokens", "lhe", it => it.LinearHeroEventTokenSprite);
public sealed class MachinesOfWarEventTokenWidgetVisuals() : ATokenWidgetVisuals("BattleTokens", "mow", it => it.MachinesOfWarEventTokenSprite, "_Run");
public sealed class PvpTokenWidgetVisuals() : ATokenWidgetVisuals("PvpStaminaTokens", "pvp", it => it.PvpStaminaTokenSprite);
public sealed class SeasonalEventTokenWidgetVisuals() : ATokenWidgetVisuals("BattleTokens", "survival", it => it.SeasonalEventBattleTokenSprite);
public sealed class SyncPvpTokenWidgetVisuals() : ATokenWidgetVisuals("BattleTokens", "syncPvp", it => it.SyncPvpStaminaTokenSprite, "_Ranked");
public sealed class TreasureBeachTokenWidgetVisuals() : ATokenWidgetVisuals("TreasureBeachStaminaTokens", "treasureBeach", it => it.TreasureBeachStaminaTokenSprite);
public sealed class WavesTokenWidgetVisuals() : ATokenWidgetVisuals("WavesStaminaTokens", "waves", it => it.WavesBattleTokenSprite);
