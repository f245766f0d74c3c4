/*
 * Turns the text of a formula into a tree of IValue nodes that is computed anew on reading.
 * EvaluateExpression sets up the state of one parse and calls Parse, which swaps brackets for
 * tokens, splits the text at its loosest operator and calls itself on the pieces. ParseOperand
 * settles what has no operator left and looks the tokens up again. Functions and constants are
 * copied into the nodes, so a finished formula no longer needs its parser. The bracket list and
 * the current expression are members, so a parser handles one formula at a time.
 */
#include "foundation/expression.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numbers>

namespace Game {

namespace {

constexpr int kDeepest = 200;  // a token may name the bracket that it stands in

using Values = std::vector<ValuePtr>;

std::string_view Trim(std::string_view text) {
  const size_t first = text.find_first_not_of(" \t\r\n\v\f");
  if (first == text.npos) return {};
  return text.substr(first, text.find_last_not_of(" \t\r\n\v\f") - first + 1);
}

class OperationSum : public IValue {
 public:
  // Terms that are sums themselves are dissolved into this one. 1-2+3 arrives as the sum (1, -2)
  // and 3, and is stored as 1, -2, 3. One level is enough, because the inner sum was flattened
  // when it was made.
  explicit OperationSum(Values values) {
    for (ValuePtr& value : values) {
      if (const auto* inner = dynamic_cast<const OperationSum*>(value.get()))
        values_.insert(values_.end(), inner->values_.begin(), inner->values_.end());
      else
        values_.push_back(std::move(value));
    }
  }
  float Value() const override {
    // Adds in double and rounds to float once at the end, so that small terms are not lost beside
    // large ones on the way.
    double sum = 0;
    for (const ValuePtr& value : values_) sum += value->Value();
    return static_cast<float>(sum);
  }

 private:
  Values values_;
};

class OperationProduct : public IValue {
 public:
  explicit OperationProduct(Values values) : values_(std::move(values)) {}
  float Value() const override {
    // The text "/" leaves no factors. That shows only on reading, and not as a ParseException.
    if (values_.empty()) throw std::runtime_error("a product without factors");
    float product = values_.front()->Value();
    for (size_t i = 1; i < values_.size(); ++i) product *= values_[i]->Value();
    return product;
  }

 private:
  Values values_;
};

class OperationNegate : public IValue {
 public:
  explicit OperationNegate(ValuePtr value) : value_(std::move(value)) {}
  float Value() const override { return -value_->Value(); }

 private:
  ValuePtr value_;
};

// Division is a product with this node: a/b is a * (1/b), which may differ from a direct division
// in the last digit. A divisor of 0 gives infinity instead of an exception.
class OperationReciprocal : public IValue {
 public:
  explicit OperationReciprocal(ValuePtr value) : value_(std::move(value)) {}
  float Value() const override { return 1 / value_->Value(); }

 private:
  ValuePtr value_;
};

class OperationPower : public IValue {
 public:
  OperationPower(ValuePtr value, ValuePtr power) : value_(std::move(value)), power_(std::move(power)) {}
  float Value() const override { return std::pow(value_->Value(), power_->Value()); }

 private:
  ValuePtr value_, power_;
};

// Carries the arguments of a call from Parse to ParseOperand, which takes Parameters out. Outside
// a call the list counts as its first entry: "4,7" reads as 4.
class MultiParameterList : public IValue {
 public:
  explicit MultiParameterList(Values values) : Parameters(std::move(values)) {}
  float Value() const override { return Parameters.empty() ? 0 : Parameters.front()->Value(); }
  const Values Parameters;
};

class CustomFunction : public IValue {
 public:
  // values_ is sized from the member params_, so params_ has to stay declared before it.
  CustomFunction(ExpressionParser::Function function, Values params)
      : delegate_(std::move(function)), params_(std::move(params)), values_(params_.size()) {}
  float Value() const override {
    // Reading writes to the shared buffer, so two threads must not read the same formula at once.
    for (size_t i = 0; i < params_.size(); ++i) values_[i] = params_[i]->Value();
    return delegate_(values_);
  }

 private:
  ExpressionParser::Function delegate_;
  Values params_;
  mutable std::vector<float> values_;  // kept, so that reading allocates nothing
};

// Adapts a function of one number to the argument list. A missing argument counts as 0 and further
// ones are ignored.
template <class F>
ExpressionParser::Function OfOne(F function) {
  return [=](const std::vector<float>& a) { return static_cast<float>(function(a.empty() ? 0.0f : a[0])); };
}

// The same for two numbers: min(5) compares 5 with 0 and gives 0.
template <class F>
ExpressionParser::Function OfTwo(F function) {
  return [=](const std::vector<float>& a) {
    return static_cast<float>(function(a.empty() ? 0.0f : a[0], a.size() < 2 ? 0.0f : a[1]));
  };
}

}  // namespace

void Expression::Set(std::string_view name, float value) {
  // Looks up without inserting, so unknown names leave the map alone. The tree holds the same
  // Parameter node, hence the next Value() sees the new number.
  const auto found = Parameters.find(std::string(name));
  if (found != Parameters.end()) found->second->SetValue(value);
}

ExpressionParser::ExpressionParser() {
  AddConst("PI", [] { return std::numbers::pi_v<float>; });
  AddFunc("sqrt", OfOne([](float a) { return std::sqrt(a); }));
  AddFunc("abs", OfOne([](float a) { return std::abs(a); }));
  AddFunc("ln", OfOne([](float a) { return std::log(a); }));
  AddFunc("floor", OfOne([](float a) { return std::floor(a); }));
  AddFunc("ceiling", OfOne([](float a) { return std::ceil(a); }));
  AddFunc("round", OfOne([](float a) { return std::nearbyint(a); }));  // halves to the even neighbour
  AddFunc("sin", OfOne([](float a) { return std::sin(a); }));
  AddFunc("cos", OfOne([](float a) { return std::cos(a); }));
  AddFunc("tan", OfOne([](float a) { return std::tan(a); }));
  AddFunc("asin", OfOne([](float a) { return std::asin(a); }));
  AddFunc("acos", OfOne([](float a) { return std::acos(a); }));
  AddFunc("atan", OfOne([](float a) { return std::atan(a); }));
  AddFunc("atan2", OfTwo([](float a, float b) { return std::atan2(a, b); }));
  AddFunc("min", OfTwo([](float a, float b) { return std::min(a, b); }));
  AddFunc("max", OfTwo([](float a, float b) { return std::max(a, b); }));
  // With r = 0.5, rnd(6) gives 3 and rnd(2,6) gives 2 + 4 * 0.5 = 4; other argument counts give r
  // itself. It is drawn again at each reading of the formula.
  AddFunc("rnd", [](const std::vector<float>& a) {
    static thread_local std::minstd_rand random{std::random_device()()};  // the system is only asked once
    const float r = std::uniform_real_distribution<float>(0, 1)(random);
    if (a.size() == 1) return a[0] * r;
    return a.size() == 2 ? a[0] + (a[1] - a[0]) * r : r;
  });
}

std::shared_ptr<Expression> ExpressionParser::EvaluateExpression(std::string_view text) {
  const auto expression = std::make_shared<Expression>();
  // Must be set before Parse, since ParseOperand enters the names it meets here.
  context_ = expression;
  expression->ExpressionTree = Parse(std::string(text), 0);
  context_ = nullptr;
  // Tokens have been resolved by now; the next formula counts its brackets from 0 again.
  bracketHeap_.clear();
  return expression;
}

// Answers from the record that ParseOperand keeps, so a constant still counts after RemoveConst.
bool ExpressionParser::ContainsConst(std::string_view name) const {
  return std::find(parserConsts_.begin(), parserConsts_.end(), name) != parserConsts_.end();
}

// Counts nesting from `start`, which must be at the opening bracket: in "(a(b))" from 0 the answer
// is 5, not 4. Nothing comes back when the text ends first.
std::optional<size_t> ExpressionParser::FindClosingBracket(std::string_view text, size_t start, char open,
                                                           char close) {
  int depth = 0;
  for (size_t i = start; i < text.size(); ++i) {
    if (text[i] == open) ++depth;
    if (text[i] == close && --depth == 0) return i;
  }
  return std::nullopt;
}

void ExpressionParser::SubstitudeBracket(std::string& text, size_t index) {
  const std::optional<size_t> closing = FindClosingBracket(text, index, '(', ')');
  // An empty pair "()" is refused as well.
  if (!closing || *closing == index + 1) throw ParseException("Bracket not closed!");
  bracketHeap_.push_back(text.substr(index + 1, *closing - index - 1));
  // "2*(a+b)" becomes "2*&0;" with "a+b" stored as entry 0. Inner brackets stay in the stored text
  // until that is parsed itself.
  text.replace(index, *closing - index + 1, "&" + std::to_string(bracketHeap_.size() - 1) + ";");
}

// Names of registered functions and constants are refused, so a function written without brackets
// is an error and not a parameter.
bool ExpressionParser::ValidIdentifier(std::string_view text) const {
  if (text.empty() || text.find(' ') != text.npos) return false;
  const char first = text.front();
  const bool letter = (first >= 'a' && first <= 'z') || (first >= 'A' && first <= 'Z') || first == '$';
  if (!letter && !text.starts_with("\u00a7")) return false;
  return !consts_.contains(std::string(text)) && !funcs_.contains(std::string(text));
}

/// Every part that is not empty, parsed.
std::vector<ValuePtr> ExpressionParser::ParseParts(std::string_view text, char separator, int depth) {
  Values values;
  for (size_t start = 0; start <= text.size();) {
    // A missing separator gives npos, cut to the text's end; `start` then passes the end and the
    // loop stops.
    const size_t end = std::min(text.find(separator, start), text.size());
    const std::string_view part = Trim(text.substr(start, end - start));
    if (!part.empty()) values.push_back(Parse(std::string(part), depth + 1));
    start = end + 1;
  }
  return values;
}

ValuePtr ExpressionParser::Parse(std::string given, int depth) {
  // The text "(&0;)" stores "&0;" as entry 0, which leads back to itself; the depth limit turns
  // that into an exception.
  if (depth > kDeepest) throw ParseException("Can't parse substitude token");
  std::string text(Trim(given));
  // Has to come before the splits: with brackets hidden in tokens, the separators found below
  // belong to this level.
  for (size_t open; (open = text.find('(')) != text.npos;) SubstitudeBracket(text, open);

  // The loosest binding first.
  if (text.find(',') != text.npos) return std::make_shared<MultiParameterList>(ParseParts(text, ',', depth));
  // Plus is split before minus, so a-b+c becomes a-b and c, and the minus covers b alone.
  if (text.find('+') != text.npos) {
    Values values = ParseParts(text, '+', depth);
    return values.size() == 1 ? values.front() : std::make_shared<OperationSum>(std::move(values));
  }
  // What follows the first separator is negated or inverted, even when nothing stands before it.
  const auto split_first = [&](char separator, auto wrap) {
    // "a-b-c" gives a, -b, -c and "-a" gives just -a; with '/' the text "/4" gives 1/4.
    const size_t at = text.find(separator);
    Values values;
    if (const std::string_view first = Trim(std::string_view(text).substr(0, at)); !first.empty())
      values.push_back(Parse(std::string(first), depth + 1));
    for (const ValuePtr& value : ParseParts(std::string_view(text).substr(at + 1), separator, depth))
      values.push_back(wrap(value));
    return values;
  };
  if (text.find('-') != text.npos) {
    Values values =
        split_first('-', [](const ValuePtr& value) { return std::make_shared<OperationNegate>(value); });
    return values.size() == 1 ? values.front() : std::make_shared<OperationSum>(std::move(values));
  }
  if (text.find('*') != text.npos) {
    Values values;
    for (size_t start = 0; start <= text.size();) {  // an empty factor is a fault
      const size_t end = std::min(text.find('*', start), text.size());
      // An empty piece, as in "a**b", reaches ParseOperand and throws there; ParseParts would have
      // skipped it.
      values.push_back(Parse(text.substr(start, end - start), depth + 1));
      start = end + 1;
    }
    return std::make_shared<OperationProduct>(std::move(values));
  }
  if (text.find('/') != text.npos)
    return std::make_shared<OperationProduct>(
        split_first('/', [](const ValuePtr& value) { return std::make_shared<OperationReciprocal>(value); }));
  // Splitting at the first '^' groups to the right: 2^3^2 is 2^9 = 512.
  if (const size_t power = text.find('^'); power != text.npos) {
    ValuePtr base = Parse(text.substr(0, power), depth + 1);
    return std::make_shared<OperationPower>(std::move(base), Parse(text.substr(power + 1), depth + 1));
  }
  return ParseOperand(text, depth);
}

/// A call, a constant, a bracket, a number or a parameter.
ValuePtr ExpressionParser::ParseOperand(const std::string& text, int depth) {
  // A call has its name directly before the token: "max(a,3)" arrives as "max&0;".
  const size_t token = text.find('&');
  if (token != text.npos && token >= 1) {
    const auto function = funcs_.find(text.substr(0, token));
    if (function != funcs_.end()) {
      const ValuePtr inside = Parse(text.substr(token), depth + 1);
      const auto* list = dynamic_cast<const MultiParameterList*>(inside.get());
      // A single argument comes without a list and is wrapped into one.
      return std::make_shared<CustomFunction>(function->second, list ? list->Parameters : Values{inside});
    }
  }
  // Tried before numbers and names, so a registered constant wins. Its supplier is called at each
  // reading, not now.
  if (const auto constant = consts_.find(text); constant != consts_.end()) {
    parserConsts_.push_back(text);
    return std::make_shared<CustomFunction>(
        [supplier = constant->second](const std::vector<float>&) { return supplier(); }, Values());
  }
  if (token != text.npos && text.find(';') != text.npos && text.find(';') >= 2) {
    const size_t end = text.find(';');
    size_t index = 0;
    // The digits must reach exactly to the semicolon: "&12;" gives index 12.
    const char* last = text.data() + end;
    const bool is_number =
        end > token + 1 && std::from_chars(text.data() + token + 1, last, index).ptr == last;
    if (!is_number || index >= bracketHeap_.size()) throw ParseException("Can't parse substitude token");
    // Parse takes its text by value, which matters here: nested brackets append to bracketHeap_
    // and may move its entries.
    return Parse(bracketHeap_[index], depth + 1);
  }
  double number = 0;
  const char* last = text.data() + text.size();
  // A digit among the first two characters admits "5" and ".5". "x1" passes too, but is not read
  // as a number to its end and so becomes a name.
  const bool has_digits = text.find_first_of("0123456789") < 2;  // "inf" and "nan" are names
  if (has_digits && std::from_chars(text.data(), last, number).ptr == last)
    return std::make_shared<Number>(static_cast<float>(number));

  if (context_ && ValidIdentifier(text)) {
    std::shared_ptr<Parameter>& parameter = context_->Parameters[text];
    // The first use creates the node and later ones share it, so one Set reaches them all.
    if (!parameter) parameter = std::make_shared<Parameter>(text);
    return parameter;
  }
  throw ParseException("Reached unexpected end within the parsing tree");
}

}  // namespace Game
