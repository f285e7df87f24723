/*
 * Offers cheats for the guild, its boss and its war, and builds the list from the state at the
 * time of reading. Boss buttons need a tier and an encounter, Fight needs an active war, and
 * OnServer needs a game without a local backend. Most changes to guild, boss and war run through
 * Do, which refreshes the menus afterwards. What was picked or typed stays in fields, so that it
 * outlasts a new build of the list.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Changes the wars of the player's guild, and refills the tokens for its boss. The beginning and the end of a war are up to a server, or to the clock if the game runs without one.</summary>
public sealed class DebugGuildPanel : DebugPanel
{
    /// <summary>
    /// The least upper end of the slider for attempts, so that more than the usual number can be
    /// set: a maximum of 5 still gives 0 to 10, while one of 12 gives 0 to 12.
    /// </summary>
    private const int ManyAttempts = 10;

    private const int XpAtOnce = 100;

    /// <summary>
    /// _zone and _tired are positions in lists that Fight builds anew, so they are only valid after
    /// it has clamped them. In _half and _lineup, 0 stands for all and the rest count from 1.
    /// </summary>
    private int _zone, _half, _lineup, _tired;
    private string _opponent = "";

    public override string Name => "Guild";
    public override int Order => 17;
    public override bool IsThere => !IsInBattle && Menus.Player.guildProgression.IsInGuild();

    private IGuildWarPhaseProgression War => Menus.Player.GuildWarPhaseProgression;
    private IGuildWarPreparationPhaseProgression Preparation => Menus.Player.GuildWarPreparationPhaseProgression;
    private IGuildBossProgression Boss => Menus.Player.guildBossProgression;

    /// <summary>
    /// The boss part is left out if either the tier or the encounter is null, so its buttons can
    /// use both without a check. With tier index 2, the second button goes to tier 3 and encounter
    /// 0.
    /// </summary>
    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugText(() => $"Boss: {Boss.BattleTokens.GetCurrentAmount()} attempts, {Boss.BombTokens.GetCurrentAmount()} bombs"),
        new DebugButton("Fill attempts", () => Do(() => Fill(Boss.BattleTokens, Local.Services.gameEventService.Cheat_RefillGuildBossBattleTokens))),
        new DebugButton("Fill bombs", () => Do(() => Fill(Boss.BombTokens, Local.Services.gameEventService.Cheat_RefillGuildBossBombTokens))),
        // The season is also shown between two seasons, when there is no boss.
        new DebugText(() => $"Season {Boss.GetSeasonId()?.ToString() ?? "(N/A)"}: {Boss.GetSeasonConfigId() ?? "(N/A)"}"),
        .. Boss.GetCurrentTier() is { } tier && Boss.GetCurrentBossEncounter() is { } boss ?
        [
            new DebugButton("The boss falls", () => Do(() => Boss.CheatDealDamage(boss.RemainingHP, boss.Index))),
            new DebugButton("To the next tier", () => Do(() => Boss.CheatForwardToIndex(new(tier.Index.GetIntValue() + 1), new(0)))) { Note = "All bosses before it fall, one after the other." },
        ] : Array.Empty<DebugElement>(),
        new DebugHeading("The guild itself"),
        new DebugButton($"{XpAtOnce} experience", () => Do(() => Menus.Player.guildProgression.Cheat_AddGuildXp(XpAtOnce))),
        new DebugButton("One level", () => Do(() => Menus.Player.guildProgression.Cheat_AddGuildLevel(1))),
        new DebugButton("How a new level looks", () =>
        {
            Menus.debugSettingsMenu.Hide();
            Menus.viewCommandExecutor.FakeShowGuildLevelUpSequenceScreen();
        }),
        new DebugButton("Reset Guild locally", () => Do(Menus.Player.guildProgression.Cheat_ResetGuildLocally)),
        new DebugToggle("No invitation to the war", () => Menus.Cheat_DisableEligibilityPopup, isOn => Menus.Cheat_DisableEligibilityPopup = isOn),
        .. War.IsGuildWarActive() ? Fight : [], .. Local.Services.localBackend == null ? OnServer : [],
    ];

    private IEnumerable<DebugElement> Fight
    {
        get
        {
            // Puts the zones of the sides into one flat list, each with its side, as the dropdown
            // knows only one index. A side without data, front line or zones adds nothing.
            var zones = Enum.GetValues<FrontLineAffiliation>().SelectMany(side => (War.GetTeamData(side)?.defendingFrontline?.warZones ?? []).SelectMany(row => row).Select(zone => (Side: side, Zone: zone))).ToList();
            // The lists can shrink between two builds, so the positions are clamped next. If the
            // last of three tired units rests, _tired goes from 2 to 1. For an empty list the
            // inner Max turns -1 into 0, as Clamp throws if its upper limit is below the lower
            // one.
            var tired = War.GetExhaustedUnits();
            (_zone, _tired) = (Math.Clamp(_zone, 0, Math.Max(0, zones.Count - 1)), Math.Clamp(_tired, 0, Math.Max(0, tired.Count - 1)));
            // The actions use the same lists as the dropdowns, so a position means the same entry
            // in both. Cheat_DefeatLineups counts from 0 and takes null for all: "The second" is 2
            // here and becomes 1, line-up 3 becomes [2], and 0 becomes null in either case.
            return
            [
                new DebugHeading("War"),
                new DebugNumber("Attempts left", 0, Math.Max(ManyAttempts, War.GetMaxAttempts()), War.GetAttemptsLeft, attempts => Do(() => War.Cheat_SetGuildWarsAttempts(attempts))),
                new DebugButton("Nobody is tired", () => Do(() => War.Cheat_UnexhaustUnits(null))),
                .. tired.Count == 0 ? Array.Empty<DebugElement>() :
                [
                    new DebugChoice("Tired", tired, () => _tired, index => _tired = index),
                    new DebugButton("Only this one rests", () => Do(() => War.Cheat_UnexhaustUnits([tired[_tired]]))),
                ],
                .. Enum.GetValues<FrontLineAffiliation>().Select(side => new DebugButton($"Reveal the {side} side", () => Do(() => War.Cheat_RevealZones(side)))),
                .. zones.Count == 0 ? Array.Empty<DebugElement>() :
                [
                    new DebugChoice("Zone", zones.ConvertAll(it => $"{it.Side}: {it.Zone.warZoneType?.GetStringValue()} {it.Zone.zoneId}, {BoardOf(it.Zone)}{(it.Zone.IsDefeated() ? ", fallen" : "")}"), () => _zone,
                        index => _zone = index),
                    new DebugChoice("Half", ["Both", "The first", "The second"], () => _half, index => _half = index),
                    new DebugNumber("Line-up", 0, 5, () => _lineup, to => _lineup = to) { Note = "0: all of them." },
                    new DebugButton("Let it fall", () => Do(() => War.Cheat_DefeatLineups(zones[_zone].Zone.zoneId!, _half == 0 ? null : _half - 1, _lineup == 0 ? null : [_lineup - 1]))),
                ],
            ];
        }
    }

    /// <summary>
    /// These buttons call the cheats directly, without Do. The opponent's id and the toggle above
    /// the last button are read when the war is begun, not when the list is built.
    /// </summary>
    private IEnumerable<DebugElement> OnServer =>
    [
        new DebugHeading("Phases"), new DebugButton("Begin a preparation", () => GuildWarCheat.CheatStartPreparation(Menus)),
        new DebugButton("End the preparation", Preparation.CheatFinishGuildWarPrepEvent),
        new DebugButton("Shuffle the zones", Preparation.CheatRandomizeWarZones), new DebugButton("Give all members a place", Preparation.CheatDeployAllMembers),
        new DebugButton("End the war", War.Cheat_EndGuildWarsEvent),
        new DebugInput("Id of another guild", () => _opponent, text => _opponent = text),
        new DebugToggle("All members take part in it", () => Menus.Cheat_AutoOptIn, isOn => Menus.Cheat_AutoOptIn = isOn),
        new DebugButton("Begin a war against it", () => GuildWarCheat.CheatStartGuildWar(Menus, _opponent.Trim(), Menus.Cheat_AutoOptIn)) { Question = "Do you want to begin a war for both guilds?" },
    ];

    /// <summary>Returns the board of a zone, with the set of its starting places.</summary>
    private string BoardOf(WarZoneDto zone) => zone.warZoneType is { } type && War.GetWarZoneConfig(type) is { } config ? $"{config.boardId} {config.spawnPointsSet}" : "?";

    /// <summary>
    /// Calls the service first and then refills the given tokens. Both arguments must concern the
    /// same kind, attempts or bombs, as nothing here compares them.
    /// </summary>
    private static void Fill(IAbstractStaminaProgression tokens, Action tell)
    {
        tell();
        tokens.Cheat_RefillStamina();
    }

    /// <summary>
    /// The refresh has to follow the change, or the menus would be refreshed from the old state.
    /// </summary>
    private void Do(Action change)
    {
        change();
        Menus.Refresh();
    }
}
