using System.Globalization;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The title of a live match, with its type, its rules and what is special about it.</summary>
public sealed class SyncPvpMatchTitle : Behaviour
{
    /// <summary>The picture for a set of rules.</summary>
    public sealed record RulesetVisualConfig(SyncPvpRuleSet RuleSet, Sprite? Background);

    /// <summary>The objects that are shown for a type of match.</summary>
    public sealed record MatchTypeObjectsConfig(SyncPvpMatchType MatchType, List<SceneObject> Objects);

    /// <summary>The turn in which a player's next unit joins. Players and units are counted from 1.</summary>
    public readonly record struct PlayerDeployTurn(int PlayerIndex, int DeployTurn, int UnitNum);

    private const int UnitsInDraft = 6;

    internal List<RulesetVisualConfig> RulesetConfigs = [];
    internal Localize? RuleSetLabel;
    internal Image? RulesetImage;
    internal Button? RulesetButton;
    internal SceneObject? RulesetTooltipAnchor, MachinesOfWarAllowed, FactionWarContainer, FactionWarLabel;
    internal List<MatchTypeObjectsConfig> MatchTypeOjects = [];
    internal bool RulesetIsClickable = true;
    private ITooltipManager _tooltipManager = null!;
    private ISyncPvpProgression _syncPvpProgression = null!;

    public void Init(ITooltipManager? tooltipManager, ISyncPvpProgression syncPvpProgression) => (_tooltipManager, _syncPvpProgression) = (tooltipManager!, syncPvpProgression);

    /// <param name="matchType">The type of the match; None when the title is not about a single match.</param>
    public void Show(SyncPvpMatchType matchType, SyncPvpRuleSet ruleSet, bool supportsMachinesOfWar, bool isFactionWar)
    {
        if (RuleSetLabel != null) KalnLocalization.SyncPvp.Ruleset_Name(RuleSetLabel, ruleSet);
        if (RulesetImage != null && RulesetConfigs.FindLast(config => config.RuleSet == ruleSet) is { } picture) RulesetImage.Sprite = picture.Background;
        FactionWarContainer?.SetActive(isFactionWar);
        FactionWarLabel?.SetActive(isFactionWar);
        MachinesOfWarAllowed?.SetActive(supportsMachinesOfWar);
        foreach (var config in MatchTypeOjects) config.Objects.SetActive(config.MatchType == matchType);
        if (RulesetButton == null) return;
        RulesetButton.Clicked.RemoveAll();
        if (!RulesetIsClickable || RulesetTooltipAnchor == null) return;
        RulesetButton.Clicked.Add(Explain);
        RulesetButton.TellAtRest(Explain, opensByTap: true);

        void Explain() => HandleOnInfoButtonClicked(ruleSet, supportsMachinesOfWar, isFactionWar, matchType);
    }

    public void HandleOnInfoButtonClicked(SyncPvpRuleSet ruleSet, bool supportsMachinesOfWar, bool isFactionWar, SyncPvpMatchType matchType = SyncPvpMatchType.None) =>
        _tooltipManager.ShowDynamicTooltip(RulesetTooltipAnchor, ArrowPosition.Down, Explain(new(), ruleSet, supportsMachinesOfWar, isFactionWar, _syncPvpProgression, matchType), true);

    /// <summary>Explains the rules and everything special about a match.</summary>
    /// <param name="definition">The tooltip to which the texts are added.</param>
    /// <param name="matchType">The type of the match; None when it is not about a single match. For practice the stars are left out, as it brings none.</param>
    public static DynamicTooltipDefinition Explain(
        DynamicTooltipDefinition definition, SyncPvpRuleSet ruleSet, bool supportsMachinesOfWar, bool isFactionWar, ISyncPvpProgression syncPvpProgression, SyncPvpMatchType matchType = SyncPvpMatchType.None)
    {
        if (isFactionWar) definition.AddTitle("UI/SyncPvp_BPP_RulesetExplanation_Addendum_FactionWar_Title").AddSeparator();
        definition.AddDescription(label => SetRulesetExplanation(label, ruleSet, syncPvpProgression));
        if (isFactionWar && matchType != SyncPvpMatchType.Unranked)
            definition.AddSeparator().AddInfo(label => KalnLocalization.SyncPvp.SyncPvP_SelectFaction_Tooltip_Description(
                label, Rarity.Common, syncPvpProgression.GetExtraPointsForFullyOwnedFaction(), syncPvpProgression.GetExtraPointsForPartiallyOwnedFaction()));
        return supportsMachinesOfWar ? definition.AddSeparator().AddInfo("UI/SyncPvp_MachinesOfWarAllowed") : definition;
    }

    public static void SetRulesetExplanation(Localize label, SyncPvpRuleSet ruleSet, ISyncPvpProgression syncPvpProgression) =>
        KalnLocalization.SyncPvp.RulesetExplanation_long(label, ruleSet, ruleSet == SyncPvpRuleSet.Draft ? GetDraftVars(syncPvpProgression) : []);

    public Dictionary<string, string> GetDraftVars() => GetDraftVars(_syncPvpProgression);

    /// <summary>The parameters that tell in which turns of a draft the players' units join.</summary>
    private static Dictionary<string, string> GetDraftVars(ISyncPvpProgression syncPvpProgression)
    {
        var draft = syncPvpProgression.GetDraftConfig();
        Dictionary<string, string> vars = [];
        var k = 0;
        foreach (var entry in Turns(1, draft?.player1DeployTurns).Concat(Turns(2, draft?.player2DeployTurns)).OrderBy(turn => (turn.DeployTurn, turn.PlayerIndex, turn.UnitNum)))
        {
            k++;
            foreach (var (name, value) in ((string, int)[])[("PLAYER", entry.PlayerIndex), ("CHAR_NUM", entry.UnitNum), ("TURN", entry.DeployTurn)])
                vars[$"DEPLOY_{k}_{name}"] = value.ToString(CultureInfo.InvariantCulture);
        }
        return vars;

        // The turns belong to the last units, as the first ones join before the draft.
        static IEnumerable<PlayerDeployTurn> Turns(int player, List<int>? turns) => (turns ?? []).Select((turn, i) => new PlayerDeployTurn(player, turn, UnitsInDraft - turns!.Count + i));
    }

    /// <returns>Null for rules without an icon.</returns>
    internal static Sprite? SignOf(SyncPvpRuleSet ruleSet) => Art.SeasonLook.Of($"{ruleSet}") is { } look ? Theme.Icon(look.Sign) : null;

    public static SyncPvpMatchTitle Create(EngineObject parent, float width)
    {
        var panel = Shape.New<Image>("MatchTitle", "card", parent).Size(width, 128);
        panel.RaycastTarget = true;
        var it = panel.SceneObject.Add<SyncPvpMatchTitle>();
        it.RulesetImage = Sign("sword", "gold", panel, Align.MiddleLeft, 20, 0, 84);
        foreach (var ruleSet in Enum.GetValues<SyncPvpRuleSet>())
            if (SignOf(ruleSet) is { } sign) it.RulesetConfigs.Add(new(ruleSet, sign));
        it.RuleSetLabel = LabelExtensions.Term("RuleSet", "title", panel, Align.MiddleLeft, 124, 14, width - 420, 70, Align.MiddleLeft);
        foreach (var type in (SyncPvpMatchType[])[SyncPvpMatchType.Ranked, SyncPvpMatchType.Unranked, SyncPvpMatchType.Redemption])
        {
            var words = LabelExtensions.Term($"{type}", "caption", panel, Align.LowerLeft, 126, 12, 400, 34, Align.MiddleLeft);
            words.Show($"UI/SyncPvp_MatchType_{type}");
            if (type != SyncPvpMatchType.Ranked) words.NameAtRest($"UI/SyncPvp_MatchType_{type}", $"UI/SyncPvp_{type}_Tooltip_Info");
            it.MatchTypeOjects.Add(new(type, [words.SceneObject]));
        }
        it.MachinesOfWarAllowed = Sign("truck", "cyan", panel, Align.MiddleRight, -24, 0, 60).SceneObject;
        it.FactionWarContainer = Sign("flag", "enemy+20", panel, Align.MiddleRight, -100, 0, 60).SceneObject;
        (it.RulesetButton, it.RulesetTooltipAnchor) = (panel.SceneObject.Add<Button>(), panel.SceneObject);
        return it;
    }
}
