namespace KalnMeta;

/// <summary>One of the opponents that the server offers together.</summary>
public record struct PvpEncounterId(string? encounterSetId, int encounterIndex);
