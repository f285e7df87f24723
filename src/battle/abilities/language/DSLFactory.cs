namespace KalnBattle;

/// <summary>
/// The words in which abilities and effects are written. One file for each part of the vocabulary.
/// </summary>
public partial class DSLFactory
{
}
