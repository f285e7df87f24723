using Engine;
using Engine.Views;
using KalnMeta;

namespace KalnClient;

/// <summary>How the battle tokens of one mode look, and what is told about them.</summary>
/// <param name="terms">What the mode's terms begin with.</param>
/// <param name="mode">As rewards name it.</param>
/// <param name="sprite">Where there is none, they look as they do as a reward.</param>
public abstract class ATokenWidgetVisuals(string terms, string mode, Func<KalnVisualConfiguration, Sprite?> sprite)
{
    private ITooltipManager? _tooltipManager;
    private IAbstractStaminaProgression? _battleTokens;

    public void Init(ITooltipManager? tooltipManager, IAbstractStaminaProgression? battleTokens) => (_tooltipManager, _battleTokens) = (tooltipManager, battleTokens);

    public virtual Sprite? GetTokenSprite() => (KalnVisuals.Configuration is { } configuration ? sprite(configuration) : null) ?? ResourceRewards.LookOfStamina(mode).Picture;
    public virtual (Sprite Sprite, Color Color) Sign => (GetTokenSprite()!, Color.White);
    public string NameTerm => $"UI/{terms}_Tooltip_Headline";
    public virtual bool ShowAmountText() => true;

    /// <summary>What the token that comes next is filled with at least.</summary>
    public virtual float MinTokenFill() => 0.25f;

    public virtual void HandleOnBattleTokensTapped(SceneObject button) => ShowDefaultTooltip(button);

    /// <summary>What they are for, how fast they come back, and when that ends.</summary>
    protected void ShowDefaultTooltip(SceneObject button)
    {
        if (_battleTokens is not { } tokens) return;
        DynamicTooltipDefinition rows = new(
            new DynamicTooltipTitle(NameTerm), new DynamicTooltipSeparator(DynamicTooltipSeparator.Style.Classic), new DynamicTooltipDescription($"UI/{terms}_Tooltip_Description"));
        var stopsIn = tokens.GetConfiguredStaminaRegenerationTimeLeft();
        if (tokens.IsRegenerating() && !(stopsIn <= TimeSpan.Zero))
        {
            rows.Add(new DynamicTooltipDescription(text => text.Show(
                "UI/Token_RegenerationTime_Info", ("REGEN_TIME", Write(tokens.TimeBetweenIncreases())), ("TIME_MAXED", Write(tokens.TimeUntilNextFullStamina())))));
        }
        if (stopsIn is { } end)
        {
            rows.Add(new DynamicTooltipSeparator(DynamicTooltipSeparator.Style.Classic));
            rows.Add(end > TimeSpan.Zero ? new DynamicTooltipInfo(text => text.Show("UI/Token_Regeneration_Info", ("TIME_LEFT", Write(end))))
                : new DynamicTooltipInfo("UI/Token_RegenerationTime_Info_End", textColor: Theme.Color("enemy+30")));
        }
        _tooltipManager?.ShowDynamicTooltip(button, ArrowPosition.Down, rows, replaceExistingTooltip: true);

        static string Write(TimeSpan time) => TimeStringUtil.GetPrimaryTimeLeft(time < TimeSpan.Zero ? TimeSpan.Zero : time);
    }
}

public sealed class LegendaryEventTokenWidgetVisuals() : ATokenWidgetVisuals("BattleTokens", "leg", it => it.LegendaryEventTokenSprite);
public sealed class LinearHeroEventTokenWidgetVisuals() : ATokenWidgetVisuals("BattleTokens", "lhe", it => it.LinearHeroEventTokenSprite);
public sealed class MachinesOfWarEventTokenWidgetVisuals() : ATokenWidgetVisuals("BattleTokens", "mow", it => it.MachinesOfWarEventTokenSprite);
public sealed class PvpTokenWidgetVisuals() : ATokenWidgetVisuals("PvpStaminaTokens", "pvp", it => it.PvpStaminaTokenSprite);
public sealed class SeasonalEventTokenWidgetVisuals() : ATokenWidgetVisuals("BattleTokens", "survival", it => it.SeasonalEventBattleTokenSprite);
public sealed class SyncPvpTokenWidgetVisuals() : ATokenWidgetVisuals("BattleTokens", "syncPvp", it => it.SyncPvpStaminaTokenSprite);
public sealed class TreasureBeachTokenWidgetVisuals() : ATokenWidgetVisuals("TreasureBeachStaminaTokens", "treasureBeach", it => it.TreasureBeachStaminaTokenSprite);
public sealed class WavesTokenWidgetVisuals() : ATokenWidgetVisuals("WavesStaminaTokens", "waves", it => it.WavesBattleTokenSprite);
