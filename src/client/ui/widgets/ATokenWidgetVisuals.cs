using Engine;
using Engine.Views;
using KalnMeta;

namespace KalnClient;

/// <summary>Base class for the look of one mode's battle tokens and the texts about them.</summary>
/// <param name="terms">The first part of the mode's terms.</param>
/// <param name="mode">The name of the mode in rewards.</param>
/// <param name="sprite">The sprite of a token; if it is missing, tokens look as they do in rewards.</param>
/// <param name="costing">The suffix of the term that tells what costs a token, where that is not each battle.</param>
public abstract class ATokenWidgetVisuals(string terms, string mode, Func<KalnVisualConfiguration, Sprite?> sprite, string costing = "")
{
    protected ITooltipManager? TooltipManager { get; private set; }
    private IAbstractStaminaProgression? _battleTokens;

    public void Init(ITooltipManager? tooltipManager, IAbstractStaminaProgression? battleTokens) => (TooltipManager, _battleTokens) = (tooltipManager, battleTokens);

    public virtual Sprite? GetTokenSprite() => (KalnVisuals.Configuration is { } configuration ? sprite(configuration) : null) ?? KalnVisuals.StaminaSprite(mode);
    public virtual (Sprite Sprite, Color Color) Sign => (GetTokenSprite()!, Color.White);
    public string NameTerm => $"UI/{terms}_Tooltip_Headline";
    public virtual bool ShowAmountText() => true;

    /// <summary>The number of tokens that are drawn side by side. The number beside them tells the rest.</summary>
    public virtual int MaxTokenSpriteAmount() => 1;

    /// <summary>The smallest fill of the token that comes next.</summary>
    public virtual float MinTokenFill() => 0.25f;

    public virtual void HandleOnBattleTokensTapped(SceneObject button) => ShowDefaultTooltip(button);

    /// <summary>Explains what the tokens are for, how fast new ones come, and when that ends.</summary>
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
            // With all tokens in hand, a new one can still come only if there is time for it after the next battle.
            if (!isNextComing && (tokens.GetCurrentAmount() < tokens.GetMaxAmount() || tokens.TimeBetweenIncreases() > end)) end = TimeSpan.Zero;
            rows.Add(new DynamicTooltipSeparator(DynamicTooltipSeparator.Style.Classic));
            rows.AddInfo(text => KalnLocalization.Tooltips.Token_Regeneration_Info(text, end), textColor: end > TimeSpan.Zero ? null : Theme.Color("enemy+30"));
        }
        TooltipManager?.ShowDynamicTooltip(button, ArrowPosition.Down, rows, replaceExistingTooltip: true);
    }
}

/// <summary>Tells about the tokens of events, which stop coming when the event ends.</summary>
public static class EventTokens
{
    /// <returns>Whether another token will come before they stop.</returns>
    public static bool IsNextComing(IAbstractStaminaProgression tokens) => tokens.IsRegenerating() && !(tokens.TimeUntilNextIncrease() > tokens.GetConfiguredStaminaRegenerationTimeLeft());

    /// <returns>Whether a player without tokens will get no other one before the event ends.</returns>
    public static bool AreOver(UserProgression player, IAbstractStaminaProgression? tokens, LiveEventId? id) =>
        tokens != null && id is { } it && player.LiveEventsProgression.GetLiveEvent(it) is { } liveEvent && liveEvent.HasEndTime()
        && (!IsNextComing(tokens) || tokens.TimeUntilNextIncrease() >= liveEvent.GetTimeLeft(player.TimeSource));

    /// <summary>The term that tells a player without tokens why no battle can start.</summary>
    /// <param name="usual">The term to use while new tokens still come.</param>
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
