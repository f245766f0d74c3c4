#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <random>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// Small formulas over named inputs, as the tables of skills and talents write them:
//
//   ExpressionParser parser;
//   const auto formula = parser.EvaluateExpression("attacker.curAtk*A/100");
//   formula->Set("attacker.curAtk", 80);
//   float damage = formula->Value();

namespace Game {

/// One node of a parsed formula. Evaluated afresh at every reading, in single precision.
class IValue {
 public:
  virtual ~IValue() = default;
  virtual float Value() const = 0;
};
using ValuePtr = std::shared_ptr<IValue>;

class Number : public IValue {
 public:
  explicit Number(float value) : value_(value) {}
  float Value() const override { return value_; }
  void SetValue(float value) { value_ = value; }

 private:
  float value_;
};

/// A name of the formula: 0 until the caller sets it. Every use of the name is the same node.
class Parameter : public Number {
 public:
  explicit Parameter(std::string name) : Number(0), Name(std::move(name)) {}
  const std::string Name;
};

class Expression {
 public:
  /// Sets a name if the formula uses it.
  void Set(std::string_view name, float value);
  float Value() const { return ExpressionTree->Value(); }

  std::unordered_map<std::string, std::shared_ptr<Parameter>> Parameters;
  ValuePtr ExpressionTree;
};

class ExpressionParser {
 public:
  using Supplier = std::function<float()>;
  using Function = std::function<float(const std::vector<float>&)>;

  struct ParseException : std::runtime_error {
    using std::runtime_error::runtime_error;
  };

  ExpressionParser();

  /// Throws ParseException. The formula is not evaluated yet.
  std::shared_ptr<Expression> EvaluateExpression(std::string_view text);
  /// With all names 0.
  float Evaluate(std::string_view text) { return EvaluateExpression(text)->Value(); }
  static float Eval(std::string_view text) { return ExpressionParser().Evaluate(text); }

  /// A formula keeps what was registered when it was parsed.
  void AddFunc(std::string name, Function function) {
    funcs_.insert_or_assign(std::move(name), std::move(function));
  }
  void AddConst(std::string name, Supplier supplier) {
    consts_.insert_or_assign(std::move(name), std::move(supplier));
  }
  void RemoveFunc(const std::string& name) { funcs_.erase(name); }
  void RemoveConst(const std::string& name) { consts_.erase(name); }
  /// Whether any formula parsed so far has used the constant.
  bool ContainsConst(std::string_view name) const;

 private:
  ValuePtr Parse(std::string text, int depth);
  ValuePtr ParseOperand(const std::string& text, int depth);
  std::vector<ValuePtr> ParseParts(std::string_view text, char separator, int depth);
  void SubstitudeBracket(std::string& text, size_t index);
  static std::optional<size_t> FindClosingBracket(std::string_view text, size_t start, char open, char close);
  bool ValidIdentifier(std::string_view text) const;

  std::vector<std::string> bracketHeap_;  // contents of brackets, which stand as "&index;" in the text
  std::unordered_map<std::string, Supplier> consts_;
  std::unordered_map<std::string, Function> funcs_;
  std::vector<std::string> parserConsts_;  // constants met while parsing
  std::shared_ptr<Expression> context_;    // the one being made
};

}  // namespace Game
