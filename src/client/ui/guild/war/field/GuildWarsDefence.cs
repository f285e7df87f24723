using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The line-ups of the player's part of a zone while they are edited. Places without a hero are filled with guards.</summary>
public sealed class GuildWarsDefence
{
    /// <summary>A hero or machine of war that could defend.</summary>
    /// <param name="Unit">The unit with its power capped by the line-up.</param>
    /// <param name="Uncapped">The unit with its full power.</param>
    /// <param name="IsAvailable">Whether the unit is in no other line-up of this part.</param>
    /// <param name="IsCapped">Whether the line-up reduces the unit's power.</param>
    public sealed record Candidate(UnitModelWithHealth Unit, IUnitModel Uncapped, bool IsAvailable, bool IsCapped);

    public const int Places = 5;

    private readonly IGuildWarPreparationPhaseProgression _preparation;
    private readonly IUnitProgression _units;
    private readonly string _warZoneId;
    private readonly int _part;
    private readonly BattlefieldZoneTierConfigDto? _tier;
    private readonly List<List<UnitModelWithHealth>> _lineups;
    private readonly List<UnitModelWithHealth?> _machines;

    private GuildWarsDefence(IGuildWarPreparationPhaseProgression preparation, IUnitProgression units, WarZoneDto zone, int index, ZonePartDto part)
    {
        (_preparation, _units, _warZoneId, _part, _tier) = (preparation, units, zone.zoneId ?? "", index, preparation.GetZoneConfig(zone.warZoneType ?? default));
        _lineups = (part.warZoneSlots ?? []).ConvertAll(slot => slot.GetLineUpModels(units, out _));
        _machines = (part.warZoneSlots ?? []).ConvertAll(slot => slot.GetMachineOfWarLineUpModel(units, out _));
    }

    /// <returns>Null when the player has no part of a zone.</returns>
    public static GuildWarsDefence? Of(UserProgression player) =>
        player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState().State is IGuildWarPreparationPhaseProgression preparation && preparation.GetMyWarZone() is var (zone, index, _)
            && zone.GetWarZonePart(index) is { } part
            ? new(preparation, player.UnitProgression, zone, index, part) : null;

    /// <summary>Whether the line-ups were changed and not saved yet.</summary>
    public bool HasChanged { get; private set; }

    public bool HasHeroes => _lineups.Exists(lineup => lineup.Exists(unit => !unit.IsNpc));

    /// <summary>Whether the player still has this part and can change it.</summary>
    public bool IsThere => _preparation.IsPreparationPhaseActive() && _preparation.GetMyWarZone() is var (zone, part, _) && zone.zoneId == _warZoneId && part == _part;

    public Rarity GetRarityCap(int slot) => _tier?.GetRarityCap(slot) ?? Rarity.Common;
    public IReadOnlyList<UnitModelWithHealth> GetHeroes(int slot) => _lineups[slot].FindAll(unit => !unit.IsNpc);

    /// <summary>The units of a line-up, including the guards.</summary>
    public IReadOnlyList<UnitModelWithHealth> GetLocalLineUp(int slot) => _lineups[slot];
    public UnitModelWithHealth? GetLocalMachineOfWarLineUp(int slot) => _machines[slot];
    public int GetPower(int slot) => _lineups[slot].GetTotalPower() + (_machines[slot]?.Power ?? 0);

    /// <summary>The units to choose from: available ones first, and the strongest of those before the others.</summary>
    public List<Candidate> GetAllUnitsForSelection(int slot, bool machines)
    {
        var cap = GetRarityCap(slot);
        return [.. _units.GetUnlockedUnitsAndMachines().Where(unit => unit.IsMachineOfWar() == machines).Select(unit => new Candidate(
            _preparation.GetGuildWarUnit(new UnitModelCappedAtProgressionIndex(_units, unit, cap), isNpc: false, _warZoneId), unit, !IsElsewhere(unit.Id, slot), IsCapped: (int)cap < (int)(unit.GetRarity() ?? default)))
            .OrderByDescending(it => it.IsAvailable).ThenByDescending(it => it.Unit.Power)];
    }

    /// <summary>Adds a unit to the line-up, or removes it.</summary>
    /// <returns>False when there is no room or the unit defends in another line-up.</returns>
    public bool Toggle(int slot, Candidate candidate)
    {
        var id = candidate.Unit.UnitModel.Id;
        if (candidate.Unit.UnitModel.IsMachineOfWar())
        {
            var isThere = _machines[slot]?.UnitModel.Id == id;
            if (!isThere && !candidate.IsAvailable) return false;
            _machines[slot] = isThere ? null : candidate.Unit;
            return HasChanged = true;
        }
        var lineup = _lineups[slot];
        if (lineup.RemoveAll(unit => !unit.IsNpc && unit.UnitModel.Id == id) == 0)
        {
            if (!candidate.IsAvailable || GetHeroes(slot).Count >= Places) return false;
            lineup.RemoveAll(unit => unit.IsNpc);
            lineup.Add(candidate.Unit);
        }
        FillUpWithNpcs(lineup);
        return HasChanged = true;
    }

    public void Clear(int slot)
    {
        _lineups[slot].Clear();
        FillUpWithNpcs(_lineups[slot]);
        _machines[slot] = null;
        HasChanged = true;
    }

    /// <summary>Fills the free places with the strongest available heroes.</summary>
    /// <returns>False when no hero was added.</returns>
    public bool FillUp(int slot)
    {
        var before = GetHeroes(slot).Count;
        foreach (var candidate in GetFree(slot).ToList())
            if (!Toggle(slot, candidate)) break;
        return GetHeroes(slot).Count > before;
    }

    /// <summary>Whether there are available heroes for line-ups that only have guards.</summary>
    public bool CanFillOthers(int slot) => FindEmpty(slot).Any(other => GetFree(other).Any());

    /// <summary>Fills all line-ups that only have guards, those with the highest allowed rarity first, so that the strongest heroes lose the least power.</summary>
    public void FillOthers(int slot)
    {
        foreach (var other in FindEmpty(slot).OrderByDescending(GetRarityCap).ToList()) FillUp(other);
    }

    public void SaveChanges()
    {
        HasChanged = false;
        _preparation.SetDefensiveLineUps(_lineups, _machines);
    }

    private IEnumerable<int> FindEmpty(int except) => Enumerable.Range(0, _lineups.Count).Where(slot => slot != except && GetHeroes(slot).Count == 0);

    private IEnumerable<Candidate> GetFree(int slot) =>
        GetAllUnitsForSelection(slot, machines: false).Where(it => it.IsAvailable && !GetHeroes(slot).Any(hero => hero.UnitModel.Id == it.Unit.UnitModel.Id));

    private bool IsElsewhere(string id, int slot) =>
        Enumerable.Range(0, _lineups.Count).Any(other => other != slot && (_machines[other]?.UnitModel.Id == id || _lineups[other].Exists(unit => !unit.IsNpc && unit.UnitModel.Id == id)));

    private void FillUpWithNpcs(List<UnitModelWithHealth> lineup)
    {
        if (_preparation.GetDefaultNpc(_warZoneId) is not { } npc) return;
        while (lineup.Count < Places) lineup.Add(npc);
    }
}
